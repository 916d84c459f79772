/** @jest-environment jsdom */
import { guardLogin } from './guardLogin';

const login = 'https://chat.example/file-upload/1/a.mp4?zn_uid=u&zn_token=t';

beforeAll(guardLogin);

test("a browser's menu opens neither on what is shown by the login nor on what lies over such a video", () => {
  document.body.innerHTML = `
    <img id="picture" src="${login}">
    <div><video src="${login}"></video><p><b id="mark"></b></p></div>
    <div><video src="blob:https://chat.example/1"></video><b id="other"></b></div>
    <textarea id="field"></textarea>`;
  // `dispatchEvent` answers false once a listener has called `preventDefault`, so false means that
  // the menu stays closed.
  const opensAt = (id: string) =>
    document
      .getElementById(id)!
      .dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  // "mark" has no address itself, but the parent of a video with the login contains it. "other"
  // lies over a blob: video and stays free, though a picture with the login is on the same page:
  // besides the target, only videos are searched.
  expect(['picture', 'mark', 'other', 'field'].map(opensAt)).toEqual([false, false, true, true]);
});

test.each([
  ['text/html', true],
  ['application/x-moz-file-promise-url', false],
])('of what is dragged, %s holds no login, or nothing is', (type, isChangeable) => {
  const data = new Map([[type, login]]);
  const dataTransfer = {
    types: [type],
    getData: (name: string) => data.get(name),
    setData(name: string, value: string) {
      // Stands for a browser that refuses the change. The guard catches this and cancels the whole
      // drag, which makes `isDragged` false.
      if (!isChangeable) throw new DOMException('', 'NotSupportedError');
      data.set(name, value);
    },
  };
  const drag = Object.assign(new Event('dragstart', { cancelable: true }), { dataTransfer });
  const isDragged = window.dispatchEvent(drag);
  expect(isDragged).toBe(isChangeable);
  if (isDragged) expect(data.get(type)).not.toContain('zn_token');
});
