import { refusedPlainly } from '../calls/errors';

/** Every message carries the same code, since nothing is really sent. */
export const PHONE_CODE = '123456';

const MINUTE = 60_000;
const LIFE = 5 * MINUTE;
const WRONG_TRIES = 5;

/** Codes sent to mobile numbers, each good for one use within five minutes. */
export class PhoneCodes {
  private sent = new Map<string, { at: number; wrongTries: number }>();

  send(phone: string) {
    const wait = (this.sent.get(phone)?.at ?? -Infinity) + MINUTE - Date.now();
    if (wait > 0) throw refusedPlainly(`发送过于频繁，请 ${Math.ceil(wait / 1000)} 秒后再试`);
    this.sent.set(phone, { at: Date.now(), wrongTries: 0 });
  }

  /** Leaves the code valid, so that the user may correct other entries and try again. */
  check(phone: string, code: unknown) {
    const sent = this.sent.get(phone);
    if (!sent) throw refusedPlainly('请先获取验证码');
    if (Date.now() - sent.at > LIFE || sent.wrongTries >= WRONG_TRIES) {
      throw refusedPlainly('验证码已失效，请重新获取');
    }
    if (code === PHONE_CODE) return;
    sent.wrongTries += 1;
    throw refusedPlainly('验证码不正确');
  }

  spend(phone: string) {
    this.sent.delete(phone);
  }
}
