/** Names are registered below these, as in "example.com.cn". */
const SHARED_END = /^(ac|co|com|edu|go|gov|ne|net|or|org)\.[a-z]{2}$/;
const NUMBERS = /^[\d.]+$|^\[/;
const MAY_BREAK = '\u200b';

/**
 * Takes a server's name apart into what anybody can choose and the end of the host, which tells whose it is. The end
 * begins a new line rather than being broken.
 */
export function splitHost(name: string) {
  const [address = '', host = '', port = ''] = /^(\[[^\]]*\]|[^/:]*)(:\d+)?/.exec(name) ?? [];
  const labels = host.replace(/\.$/, '').split('.');
  const length = SHARED_END.test(labels.slice(-2).join('.')) ? 3 : 2;
  const own = NUMBERS.test(host) ? [] : labels.slice(0, -length);
  const before = own.length > 0 ? `${own.join('.')}.` : '';
  return {
    before: before && before + MAY_BREAK,
    end: host.slice(before.length) + port,
    path: name.slice(address.length),
  };
}
