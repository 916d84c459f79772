export { PasscodeChoose } from './PasscodeChoose';
export { PasscodeEnter } from './PasscodeEnter';
