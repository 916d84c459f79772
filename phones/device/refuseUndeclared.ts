import type { Foreign, Phone } from './phone';

/** What packages look for to learn whether it is there, besides constants. */
const MAY_BE_ABSENT = [
  'appOwnership',
  'forceTouchAvailable',
  'isPasteButtonAvailable',
  'modelId',
  'name',
  'then',
  'toJSON',
];
const isConstant = (name: string) => /^[A-Z]/.test(name);

/** Notes a call that the native module doesn't have, even where the app catches the error that follows. */
export const refuseUndeclared = (phone: Phone, moduleName: string, module: Foreign): Foreign =>
  new Proxy(module, {
    get(target, name) {
      if (
        typeof name === 'string' &&
        !(name in target) &&
        !isConstant(name) &&
        !MAY_BE_ABSENT.includes(name)
      ) {
        phone.refuse(`${moduleName} has no ${name}`);
      }
      return target[name];
    },
  });
