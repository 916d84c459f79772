import { splitHost } from './splitHost';

test.each([
  ['chat.halvora.example.login.evil.com', 'chat.halvora.example.login.', 'evil.com', ''],
  ['chat.firma.com.cn:8443/team', 'chat.', 'firma.com.cn:8443', '/team'],
  ['chat.evil.com.', 'chat.', 'evil.com.', ''],
  ['evil.com/chat.halvora.example', '', 'evil.com', '/chat.halvora.example'],
  ['localhost:3000', '', 'localhost:3000', ''],
  ['192.168.1.20:3000', '', '192.168.1.20:3000', ''],
  ['[fe80::1]:3000', '', '[fe80::1]:3000', ''],
])('%s', (name, before, end, path) => {
  const parts = splitHost(name);
  expect({ ...parts, before: parts.before.replace('\u200b', '') }).toEqual({ before, end, path });
});
