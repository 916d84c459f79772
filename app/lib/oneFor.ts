/** Makes one of something for each server, database or other object, when first asked for. It goes with its owner. */
export function oneFor<Owner extends object, Value>(make: (owner: Owner) => Value) {
  const made = new WeakMap<Owner, Value>();
  return (owner: Owner): Value => {
    const value = made.has(owner) ? made.get(owner)! : make(owner);
    made.set(owner, value);
    return value;
  };
}
