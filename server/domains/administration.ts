/*
 * Offers the workspace's figures as a REST call and a web page that shows them. The page holds no
 * figures itself: its script logs in through the REST API, then asks for the statistics with the
 * token it got. A visitor fills in the form, while an app can pass a token to a function that the
 * script puts on the window. Both ways end in the same login and the same list.
 */
import { notAllowed } from '../calls/errors';
import { webPage } from '../http/web-page';
import type { Services } from './services';

/** What those who run the workspace see of it. */
export function addAdministration({ calls, version }: Services) {
  calls.rest('GET statistics', ({ workspace, user }) => {
    const { permissions, rooms, users } = workspace;
    // Checked before anything is counted. The page reads a refusal as an account without the right
    // to see this.
    if (!permissions.allows('view-statistics', user)) throw notAllowed();
    // The page looks its numbers up by these names, so a renamed one has to change in its LABELS
    // too. Everyone not marked 'offline' counts as online, also somebody who is away. The messages
    // are a sum of the rooms' own counters: rooms with 3 and 4 give 7, no rooms give 0.
    return {
      version: version(),
      totalUsers: users.all().length,
      onlineUsers: users.all().filter(({ status }) => status !== 'offline').length,
      totalRooms: rooms.all().length,
      totalMessages: rooms.all().reduce((sum, { msgs }) => sum + msgs, 0),
    };
  });

  // PAGE stands further down but is first read when a request comes, after the module has loaded.
  // It is a template literal, so its script joins strings with a plus sign: a backtick or a dollar
  // sign with a brace would be taken as part of this file's code.
  calls.openRest('GET /admin/info', () => webPage('工作区管理', PAGE));
}

/** An app that shows the page logs it in by `Meteor.loginWithToken`; in a browser the visitor does. */
const PAGE = `<style>
form { display: grid; gap: 12px; max-width: 20rem; }
input, button { box-sizing: border-box; width: 100%; height: 44px; padding: 0 12px; border: 1px solid var(--line);
  border-radius: 6px; background: none; color: inherit; font: inherit; }
button { border: 0; background: var(--accent); color: #fff; cursor: pointer; }
dl { display: grid; grid-template-columns: 1fr auto; margin: 0; }
dt, dd { margin: 0; padding: 10px 0; border-bottom: 1px solid var(--line); }
dd { text-align: end; font-variant-numeric: tabular-nums; }
[hidden] { display: none; }
</style>
<p class="note" role="status">请用管理员账号登录。</p>
<form>
<input name="user" placeholder="用户名" aria-label="用户名" autocomplete="username" autocapitalize="none" required>
<input name="password" type="password" placeholder="密码" aria-label="密码" autocomplete="current-password" required>
<button>登录</button>
</form>
<dl hidden></dl>
<script>
const LABELS = {
  version: '服务器版本',
  totalUsers: '用户',
  onlineUsers: '在线用户',
  totalRooms: '聊天室',
  totalMessages: '消息',
};
const [note, form, list] = ['.note', 'form', 'dl'].map((part) => document.querySelector(part));

async function logIn(credentials) {
  const login = await fetch('/api/v1/login', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(credentials),
  });
  if (!login.ok) throw new Error('登录失败，请检查用户名和密码。');
  const { data } = await login.json();
  const answer = await fetch('/api/v1/statistics', {
    headers: { 'X-User-Id': data.userId, 'X-Auth-Token': data.authToken },
  });
  if (!answer.ok) throw new Error('此账号没有管理权限。');
  const numbers = await answer.json();
  for (const [name, label] of Object.entries(LABELS)) {
    list.append(
      Object.assign(document.createElement('dt'), { textContent: label }),
      Object.assign(document.createElement('dd'), { textContent: numbers[name] }),
    );
  }
  note.textContent = data.me.name + '，您好。这是工作区的概况。';
  form.hidden = true;
  list.hidden = false;
}

const enter = (credentials) =>
  logIn(credentials).catch((error) => {
    note.textContent = error.message;
    throw error;
  });

window.Meteor = {
  loginWithToken: (token, callback) => enter({ resume: token }).then(() => callback(), callback),
};
form.addEventListener('submit', (event) => {
  event.preventDefault();
  enter(Object.fromEntries(new FormData(form))).catch(() => {});
});
</script>`;
