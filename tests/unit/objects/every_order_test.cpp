// Objects that hold each other, references to their elements, deleting, overwriting, resizing and
// collecting: every order of a few steps, each beside a model that says what must be left.
#include <gtest/gtest.h>

#include <array>
#include <vector>

#include "engine/members/members.h"
#include "tests/unit/objects/object_script.h"
#include "values/list_objects.h"

namespace {

constexpr int None = -1;

// Arrays by number, what their elements refer to, and who refers to them from outside.
struct Model {
    struct Array {
        std::vector<int> elements;
        bool deleted = false;
    };
    struct Place {
        int array = None;
        size_t element = 0;
    };

    int Live(int array) const { return array != None && !arrays[array].deleted ? array : None; }
    // The element that the reference leads to; null when there is none now.
    int* Referred() {
        if (Live(reference.array) == None) return nullptr;
        std::vector<int>& elements = arrays[reference.array].elements;
        return reference.element < elements.size() ? &elements[reference.element] : nullptr;
    }
    int CountReachable() const {
        std::vector<int> pending = {a, b, reference.array};
        std::vector<bool> seen(arrays.size());
        int count = 0;
        while (!pending.empty()) {
            const int array = Live(pending.back());
            pending.pop_back();
            if (array == None || seen[array]) continue;
            seen[array] = true;
            ++count;
            const std::vector<int>& elements = arrays[array].elements;
            pending.insert(pending.end(), elements.begin(), elements.end());
        }
        return count;
    }

    std::vector<Array> arrays;
    int a = None, b = None;  // variables
    Place reference;         // a variable that refers to an element
};

class World {
  public:
    // False when the step has nothing to work on.
    bool Do(int step) {
        ZymObjectInterface* object = a_.AsObject();
        const int array = model_.Live(model_.a);
        switch (step) {
            case 0:
                return New();
            case 1:
                b_ = a_;
                model_.b = model_.a;
                return true;
            case 2:
                return Store(object, array, 1, b_, model_.b);
            case 3:
                return Store(object, array, 2, a_, model_.a);
            case 4:
                return Refer(object, array);
            case 5:
                return StoreThroughReference();
            case 6:
                a_ = Value();
                model_.a = None;
                return true;
            case 7:
            case 8:
                return Resize(object, array, step == 7 ? 1 : 20);
            case 9:
                if (!object) return false;
                DeleteZymObject(nullptr, object);
                model_.arrays[array].deleted = true;
                return true;
            case 10:
                CollectGarbage();
                return true;
            default:
                CollectAllGarbage();
                EXPECT_EQ(CountLiveObjects(), model_.CountReachable());
                return true;
        }
    }
    static constexpr int StepCount = 12;

    void Check() {
        EXPECT_EQ(NumberOf(a_), model_.Live(model_.a));
        EXPECT_EQ(NumberOf(b_), model_.Live(model_.b));
        if (reference_.IsNull()) return;
        const Result value = FollowReference(nullptr, reference_, false);
        const int* element = model_.Referred();
        EXPECT_EQ(value ? NumberOf(*value) : None, element ? model_.Live(*element) : None);
    }

  private:
    bool New() {
        auto* array = new ZymFixedArrayObject;
        array->SetUpCount(2, 0);
        array->increment = static_cast<int32_t>(model_.arrays.size());  // arrays have no use for it
        a_ = Value(array);
        model_.a = static_cast<int>(model_.arrays.size());
        model_.arrays.push_back({{None, None}});
        return true;
    }
    bool Store(ZymObjectInterface* object, int array, int32_t position, const Value& source,
               int value) {
        if (!object || CountOf(array) < position || source.IsNull()) return false;
        EXPECT_EQ(ObjectCall(object)->SetValueByIndex(nullptr, Value(position), source), 0);
        model_.arrays[array].elements[position - 1] = value;
        return true;
    }
    bool Refer(ZymObjectInterface* object, int array) {
        if (!object || CountOf(array) < 2) return false;
        reference_ = AddKey(ReferenceTo(object), {Value(2), true});
        model_.reference = {array, 1};
        return true;
    }
    bool StoreThroughReference() {
        if (reference_.IsNull() || b_.IsNull()) return false;
        const int32_t status = AssignThroughPointer(nullptr, reference_, {}, b_);
        int* element = model_.Referred();
        EXPECT_EQ(status == 0, element != nullptr) << status;
        if (element) *element = model_.b;
        return true;
    }
    bool Resize(ZymObjectInterface* object, int array, int size) {
        if (!object) return false;
        const Value name = Value::Name("Size");
        EXPECT_EQ(ObjectCall(object)->SetValueByProperty(nullptr, name, Value(size)), 0);
        model_.arrays[array].elements.resize(size, None);
        return true;
    }
    int32_t CountOf(int array) const {
        return static_cast<int32_t>(model_.arrays[array].elements.size());
    }
    static int NumberOf(const Value& value) {
        ZymObjectInterface* object = value.AsObject();
        return object ? static_cast<ZymFixedArrayObject*>(object)->increment : None;
    }

    Value a_, b_, reference_;
    Model model_;
};

// The first steps make two arrays that know each other; the others come in every order.
TEST(EveryOrder, LeavesWhatIsReferredTo) {
    constexpr int length = 5;
    std::array<int, length> steps{};
    int worlds = 0;
    for (bool more = true; more && !testing::Test::HasFailure(); ++worlds) {
        size_t used = 0;
        {
            World world;
            for (int step : {0, 1, 0, 2}) world.Do(step);
            bool goesOn = true;
            while (goesOn && used < steps.size()) {
                goesOn = world.Do(steps[used++]);
                world.Check();
            }
        }
        CollectAllGarbage();
        EXPECT_EQ(CountLiveObjects(), 0);
        if (testing::Test::HasFailure())
            for (size_t i = 0; i < used; ++i) ADD_FAILURE() << "step " << steps[i];
        // A step without effect needs no followers.
        std::fill(steps.begin() + used, steps.end(), World::StepCount - 1);
        more = false;
        for (size_t i = steps.size(); i-- > 0 && !more;) {
            steps[i] = (steps[i] + 1) % World::StepCount;
            more = steps[i] != 0;
        }
    }
    EXPECT_GT(worlds, 10000);
}

}  // namespace
