/*
 * Checks a value against the type that a native module declares and puts the first mismatch into
 * words. One recursive function goes down through nullable types, aliases, arrays and properties,
 * and the names of the properties are put in front on the way back.
 */
import type { Aliases, Declared } from '../signatures/reactNative';

const TYPES: Record<string, string> = {
  StringTypeAnnotation: 'string',
  StringLiteralTypeAnnotation: 'string',
  StringLiteralUnionTypeAnnotation: 'string',
  BooleanTypeAnnotation: 'boolean',
  NumberTypeAnnotation: 'number',
  FloatTypeAnnotation: 'number',
  DoubleTypeAnnotation: 'number',
  Int32TypeAnnotation: 'number',
  FunctionTypeAnnotation: 'function',
  ObjectTypeAnnotation: 'object',
  GenericObjectTypeAnnotation: 'object',
};

type Expected = Omit<Declared, 'name'>;

/** What is wrong with an argument by the type that a native module declares for it, if anything. */
export function findMismatch(
  { typeAnnotation: type, optional }: Expected,
  value: unknown,
  aliases: Aliases,
): string | undefined {
  if (!type || type.type === 'AnyTypeAnnotation') return undefined;
  const isAbsent = value === null || value === undefined;
  if (type.type === 'NullableTypeAnnotation') {
    // A nullable annotation holds the inner one as its own `typeAnnotation`, so it can be passed
    // on like a parameter.
    return isAbsent ? undefined : findMismatch(type, value, aliases);
  }
  // Only undefined may stand for something optional: null gives `is null` even there.
  if (isAbsent) return optional && value === undefined ? undefined : `is ${value}`;
  if (type.type === 'TypeAliasTypeAnnotation') {
    return findMismatch({ typeAnnotation: aliases[type.name!] }, value, aliases);
  }
  if (type.type === 'ArrayTypeAnnotation') {
    if (!Array.isArray(value)) return 'is no array';
    const element = { typeAnnotation: type.elementType };
    return value.map((each) => findMismatch(element, each, aliases)).find(Boolean);
  }
  const wanted = TYPES[type.type];
  if (wanted && typeof value !== wanted) {
    return `is ${typeof value} ${String(value).slice(0, 60)}, not ${wanted}`;
  }
  // For `{ a: { b: null } }` with a string wanted in `b`, the outcome is `.a .b is null`.
  for (const property of type.properties ?? []) {
    const mismatch = findMismatch(property, (value as Record<string, unknown>)[property.name], aliases);
    if (mismatch) return `.${property.name} ${mismatch}`;
  }
  return undefined;
}
