#include "values/collector.h"

#include <new>
#include <vector>

#include "base/format.h"
#include "base/program_info.h"
#include "values/engine_services.h"
#include "values/zym_object.h"

namespace {

ZymObjectInterface* Object(EDoubleListObject* item) {
    return static_cast<ZymObjectInterface*>(item);
}

// Follows references. What was reached waits in work lists, so that a chain of any length needs no
// stack.
class Tracer {
  public:
    using MarkParts = void(const SharedBlock* block);
    enum class Phase { Idle, CountInnerReferences, MarkReachable };

    void Begin(Phase phase) {
        phase_ = phase;
        ++current_;
    }
    void End() {
        phase_ = Phase::Idle;
        blocks_.clear();
        objects_.clear();
    }

    void VisitBlock(ContentBlock* block, MarkParts* markParts) {
        if (phase_ == Phase::Idle) return;
        ++effort;
        const bool isKnown = block->look == current_;
        if (!isKnown) block->look = current_, block->met = 0;
        // A block that somebody else holds, too, is referred to from outside.
        if (phase_ == Phase::CountInnerReferences && ++block->met != block->holders) return;
        if (phase_ == Phase::MarkReachable && isKnown) return;
        Push(blocks_, {block, markParts});
    }
    void VisitReference(ZymObjectInterface* object) {
        if (phase_ == Phase::CountInnerReferences) --object->outsideReferences;
        VisitObject(object);
    }
    void VisitObject(ZymObjectInterface* object) {
        if (phase_ != Phase::MarkReachable || object->mark == current_) return;
        object->mark = current_;
        Push(objects_, object);
    }
    void VisitContents(ZymObjectInterface* object) {
        ++effort;
        object->MarkChildren();
        VisitPending();
    }
    void VisitPending() {
        while (!blocks_.empty() || !objects_.empty()) {
            if (!blocks_.empty()) {
                const auto [block, markParts] = blocks_.back();
                blocks_.pop_back();
                markParts(block);
                continue;
            }
            ZymObjectInterface* object = objects_.back();
            objects_.pop_back();
            ++effort;
            object->MarkChildren();
        }
    }
    bool IsMarked(const ZymObjectInterface* object) const { return object->mark == current_; }

    int64_t effort = 0;
    bool outOfMemory = false;

  private:
    struct MetBlock {
        const ContentBlock* block;
        MarkParts* markParts;
    };

    template <class Item>
    void Push(std::vector<Item>& list, std::type_identity_t<Item> item) {
        try {
            list.push_back(item);
        } catch (const std::bad_alloc&) {
            outOfMemory = true;
            hostMemoryWasShort = false;  // nothing is lost: what stays now goes another time
        }
    }

    Phase phase_ = Phase::Idle;
    uint32_t current_ = 0;
    std::vector<MetBlock> blocks_;
    std::vector<ZymObjectInterface*> objects_;
};

Tracer tracer;

class Collector {
  public:
    void Add(ZymObjectInterface* object) {
        isGarbageLikely = true;
        (collecting_ ? later_ : candidates_).AddHead(object);
    }
    void NoteLostReference(ZymObjectInterface* object) {
        isGarbageLikely = true;
        if (object->References() > 0) return void(++losses_);
        LookAt(object);
    }
    void LookAt(ZymObjectInterface* object) {
        isGarbageLikely = true;
        if (object->owner != &settled_) return;
        settled_.Remove(object);
        candidates_.AddHead(object);
    }

    void Collect(bool everything) {
        if (collecting_) {
            asked_ = true;
            return;
        }
        collecting_ = true;
        asked_ = false;
        Pass(everything);
        if (asked_) Pass(everything);
        collecting_ = false;
        while (EDoubleListObject* object = later_.RemoveHead()) candidates_.AddTail(object);
        isGarbageLikely = losses_ || candidates_.head;
    }

    template <class Visit>
    void ForEach(Visit visit) {
        for (EDoubleListHeader* list : {&later_, &candidates_, &settled_, &condemned_})
            for (EDoubleListObject* item = list->head; item; item = item->next) visit(Object(item));
    }

  private:
    // The steps that may be spent on rings even when little was lost: so many at once, and so many
    // more for each collection that passes. With few objects all rings go at once; with many, a
    // window that only a ring keeps still closes in a moment.
    static constexpr int64_t StepsAtOnce = 100;
    static constexpr int64_t StepsEachTime = 20;

    void Pass(bool everything) {
        FreeUnreferenced();
        if (!losses_) return;
        stepsSaved_ += StepsEachTime;
        if (!everything && stepsSaved_ + losses_ < lastEffort_) return;
        FreeRings();
        FreeUnreferenced();
    }
    void FreeUnreferenced() {
        while (FreeCandidates()) {
        }
    }
    // What an object held may become a candidate when it goes, so this follows chains to their end.
    bool FreeCandidates() {
        bool freed = false;
        while (EDoubleListObject* item = candidates_.RemoveHead()) {
            ZymObjectInterface* object = Object(item);
            if (object->runningCalls) {
                later_.AddHead(object);
            } else if (object->deleted) {
                Free(object);
                freed = true;
            } else if (object->References() > 0 || object->pinned ||
                       !object->freedWithoutReferences) {
                settled_.AddHead(object);
                if (!object->References()) ++keptByMarks_;
                ++losses_;  // it may be a part of a ring already
            } else {
                Free(object);
                freed = true;
            }
        }
        return freed;
    }

    void FreeRings() {
        tracer.outOfMemory = false;
        TraceAll();
        tracer.End();
        if (tracer.outOfMemory) return;  // not everything was seen: nothing goes
        Condemn();
        losses_ = 0;
        stepsSaved_ = StepsAtOnce;
        keptByMarks_ = 0;
        for (EDoubleListObject* item = settled_.head; item; item = item->next)
            keptByMarks_ += !Object(item)->References();
        lastEffort_ = 2 * tracer.effort;  // the next time both steps meet what stayed
        while (EDoubleListObject* item = condemned_.First()) {
            condemned_.Remove(item);
            Free(Object(item));
        }
    }
    // Marks what can be reached from outside.
    void TraceAll() {
        for (EDoubleListObject* item = settled_.head; item; item = item->next)
            Object(item)->outsideReferences = Object(item)->References();
        tracer.Begin(Tracer::Phase::CountInnerReferences);
        for (EDoubleListObject* item = settled_.head; item; item = item->next)
            if (!Object(item)->ownedElsewhere) tracer.VisitContents(Object(item));

        tracer.Begin(Tracer::Phase::MarkReachable);
        tracer.effort = 0;
        engineServices.markServiceObjects();
        for (EDoubleListObject* item = later_.head; item; item = item->next)
            tracer.VisitObject(Object(item));
        for (EDoubleListObject* item = settled_.head; item; item = item->next) {
            ZymObjectInterface* object = Object(item);
            if (object->outsideReferences > 0 || object->pinned || object->runningCalls)
                tracer.VisitObject(object);
        }
        tracer.VisitPending();
    }
    void Condemn() {
        for (EDoubleListObject *item = settled_.head, *next; item; item = next) {
            next = item->next;
            if (tracer.IsMarked(Object(item)) || Object(item)->ownedElsewhere) continue;
            settled_.Remove(item);
            condemned_.AddTail(item);
        }
    }

    // The object stands on a list meanwhile, where losing its last reference changes nothing.
    void Free(ZymObjectInterface* object) {
        dying_.AddHead(object);
        if (keptByMarks_) ++losses_;  // it may have been the one that marked another
        ++object->runningCalls;
        if (!object->deleted) object->Delete(nullptr, 0);
        delete object;
    }

    EDoubleListHeader settled_;     // something refers to them, or did when they were looked at
    EDoubleListHeader candidates_;  // new, without references, or deleted by a script
    EDoubleListHeader later_;       // for the next collection: busy, or made during this one
    EDoubleListHeader condemned_;
    EDoubleListHeader dying_;
    bool collecting_ = false;
    bool asked_ = false;
    // What could have left a ring or an unmarked object behind since the last look.
    int64_t losses_ = 0;
    int64_t keptByMarks_ = 0;  // settled objects that no counted reference keeps
    int64_t stepsSaved_ = StepsAtOnce;
    int64_t lastEffort_ = 0;
};

Collector collector;

}  // namespace

void CollectGarbage() {
    collector.Collect(false);
}
void CollectAllGarbage() {
    collector.Collect(true);
}

int32_t AddToLiveObjectList(ZymObjectInterface* object) {
    collector.Add(object);
    return 0;
}
int32_t RemoveFromLiveObjectList(ZymObjectInterface* object) {
    if (object->owner) object->owner->Remove(object);
    return 0;
}
void NoteLostReference(ZymObjectInterface* object) {
    if (object->owner) collector.NoteLostReference(object);
}
void NoteDeletedObject(ZymObjectInterface* object) {
    if (object->owner) collector.LookAt(object);
}

void MarkBlock(ContentBlock* block, void (*markParts)(const SharedBlock* block)) {
    tracer.VisitBlock(block, markParts);
}
void CountMarkedValues(size_t count) {
    tracer.effort += static_cast<int64_t>(count);
}
void ZymObjectInterface::Mark() {
    tracer.VisitObject(this);
}
void MarkObjectLink(const LinkRecord* link) {
    auto* object = LinkRecord::Follow<ZymObjectInterface>(link);
    if (object && object->IsLive()) tracer.VisitReference(object);
}

int32_t CountLiveObjects() {
    int32_t count = 0;
    collector.ForEach([&](ZymObjectInterface*) { ++count; });
    return count;
}

int32_t DumpLiveObjects() {
    int32_t total = 0, referenced = 0, deleted = 0;
    collector.ForEach([&](ZymObjectInterface* object) {
        const bool isReferenced = object->References() > 0;
        const char* state = object->deleted ? "~" : isReferenced ? " " : "*";
        ++total;
        referenced += isReferenced;
        deleted += object->deleted != 0;
        programServices.printToConsole(
            FormatText("ZymObject %03d. %s%s\n", total, state, object->GetName()).c_str());
    });
    programServices.printToConsole(FormatText("Total   %03d. Marked(%d) Unmarked(%d) Deleted(%d)\n",
                                              total, referenced, total - referenced, deleted)
                                       .c_str());
    return total - referenced;
}
