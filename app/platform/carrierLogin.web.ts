/*
 * Stands in for the carrier's service during development, with a dialog in place of its page. The
 * first steps answer success at once; configure keeps the page's texts for login, which opens the
 * dialog and tells its outcome to the listeners as an event. Login reads what configure left, so
 * configure must come before it. Where playsAlong answers no, the export is null, as in a build
 * without the native module.
 */
import type { AuthorizationPage, CarrierLogin, CarrierLoginEvent } from './carrierLogin.types';
import { playsAlong } from './playsAlong';

// A browser has no phone number. For development this plays the carrier's service, page included: whoever sits
// before it chooses the number or the failure.

const READY = 8000;
const NUMBER_FETCHED = 7000;
const TOKEN = 6000;
const DECLINED = 6002;

const STYLE = `
  dialog.carrier { box-sizing: border-box; width: min(360px, 100vw - 32px); padding: 24px; border: 0;
    border-radius: 14px; color: CanvasText; background: Canvas; box-shadow: 0 8px 40px #0006;
    font: 15px/22px -apple-system, "Segoe UI", "PingFang SC", "Noto Sans CJK SC", sans-serif }
  dialog.carrier::backdrop { background: #0006 }
  dialog.carrier form { display: grid; gap: 12px }
  dialog.carrier h1 { margin: 0; font-size: 17px; text-align: center }
  dialog.carrier p { margin: 0; font-size: 13px; opacity: 0.7; text-align: center }
  dialog.carrier label { display: grid; grid-template-columns: 80px 1fr; align-items: center }
  dialog.carrier input { box-sizing: border-box; width: 100%; height: 44px; padding: 0 12px; font: inherit;
    border: 1px solid #8886; border-radius: 4px; color: inherit; background: transparent }
  dialog.carrier button { height: 44px; padding: 0 12px; font: inherit; border: 0; border-radius: 4px;
    color: inherit; background: #8883; cursor: pointer }
  dialog.carrier button[value=accept] { color: #fff; background: #08c15c; font-weight: 600 }
`;

/**
 * With method dialog, a press of a button closes the dialog and leaves the button's value as
 * returnValue, which askUser reads.
 */
const PAGE = `
  <form method="dialog">
    <h1></h1>
    <p>浏览器中的模拟运营商页面</p>
    <label>本机号码 <input name="number" type="tel" value="13800138000" autocomplete="off"></label>
    <button value="accept"></button>
    <button value="decline">拒绝</button>
    <label>错误代码 <input name="code" inputmode="numeric" value="2016" autocomplete="off"></label>
    <button value="fail">以此代码失败</button>
  </form>
`;

function askUser({ navTitle, loginBtnText }: AuthorizationPage): Promise<CarrierLoginEvent> {
  const dialog = document.createElement('dialog');
  dialog.className = 'carrier';
  dialog.innerHTML = `<style>${STYLE}</style>${PAGE}`;
  dialog.querySelector('h1')!.textContent = navTitle;
  // Finds the first button, which must stay the accepting one: it gets the label, and Enter in a
  // field presses it.
  dialog.querySelector('button')!.textContent = loginBtnText;
  // The app below has its own use for some keys.
  dialog.addEventListener('keydown', (event) => event.stopImmediatePropagation());
  document.body.append(dialog);
  dialog.showModal();

  // Settles once, when the dialog closes. Number 123 accepted gives code 6000 with content
  // carrier-123; closing by Escape counts as declined, 6002.
  return new Promise((resolve) => {
    dialog.addEventListener('close', () => {
      const typed = new FormData(dialog.querySelector('form')!);
      dialog.remove();
      if (dialog.returnValue === 'accept')
        resolve({ code: TOKEN, content: `carrier-${typed.get('number')}` });
      else if (dialog.returnValue === 'fail') resolve({ code: Number(typed.get('code')) });
      else resolve({ code: DECLINED });
    });
  });
}

const listeners = new Set<(event: CarrierLoginEvent) => void>();
let page: AuthorizationPage = { navTitle: '', loginBtnText: '' };

const standIn: CarrierLogin = {
  configure(given) {
    page = given;
  },
  initialise: async () => ({ code: READY }),
  clearPreLoginCache() {},
  preLogin: async () => ({ code: NUMBER_FETCHED }),
  login() {
    // Listeners are looked up when the dialog closes, so one added while it is open still hears
    // the outcome.
    void askUser(page).then((event) => listeners.forEach((listener) => listener(event)));
  },
  addListener(_, listener) {
    listeners.add(listener);
    // A function added twice is held once, and one removal ends it.
    return { remove: () => listeners.delete(listener) };
  },
};

export const carrierLogin = playsAlong() ? standIn : null;
