#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct Bullet;

/// The bullets that are not in flight, so that a shot allocates nothing.
class BulletStack {
 public:
    static constexpr int STACK_SIZE = 200;
    static constexpr int EXTEND_SIZE = 100;

    /// `bulletUsed` are in flight already and will come back here.
    void init(int bulletUsed);
    /// A blank bullet.
    Ref<Bullet> pop();
    void push(Ref<Bullet> b);

    int Size() const { return m_size; }
    int Count() const { return m_free.Count(); }

 private:
    void AddBullets(int count);

    List<Ref<Bullet>> m_free;
    int m_size = 0;
};

}  // namespace zarn::inline battle
