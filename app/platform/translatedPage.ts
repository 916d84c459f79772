/**
 * A browser that translates the page puts elements of its own in the place of texts. React goes on with the texts that it
 * made, which nobody sees any more, and fails where it wants to take one away. Here its deeds reach what stands there.
 */

/** What they are, in all such browsers. The app has none. */
const MARK = 'FONT';

/** What has taken the place of something that was taken off the page. */
const successors = new WeakMap<Node, ChildNode>();

function follow(node: Node): Node {
  let last = node;
  for (let next = successors.get(last); next; next = successors.get(last)) last = next;
  return last;
}

/** Forgets that there is something in its place, and answers what. */
function release(node: Node) {
  const last = follow(node);
  successors.delete(node);
  Reflect.deleteProperty(node, 'nodeValue');
  return last as ChildNode;
}

function replace(gone: Node, successor: ChildNode) {
  successors.set(gone, successor);
  if (!(gone instanceof Text)) return;
  // By this React changes a text. The new one shows as it is, until the browser has translated that too.
  Object.defineProperty(gone, 'nodeValue', {
    configurable: true,
    get: () => gone.data,
    set(words: string) {
      gone.data = words;
      release(gone).replaceWith(gone);
    },
  });
}

function learn(records: MutationRecord[]) {
  // What goes on inside its elements is the translator's business.
  const changes = records.filter(({ target }) => target.nodeName !== MARK);
  changes.forEach((change, index) => {
    for (const node of change.addedNodes) {
      // React has moved it, or the translator has put it back.
      const former = successors.has(node) && release(node);
      if (former && former.nodeName === MARK) former.remove();
      // The other one goes in the same step, just before or just after.
      for (const other of [change, changes[index - 1], changes[index + 1]]) {
        if (other?.target !== change.target || other.removedNodes.length !== 1) continue;
        const gone = other.removedNodes[0]!;
        if (gone === node || successors.has(gone)) continue;
        if (node.nodeName === MARK || gone.nodeName === MARK) replace(gone, node as ChildNode);
        break;
      }
    }
  });
}

const observer = new MutationObserver(learn);
observer.observe(document.body, { childList: true, subtree: true });

/** Something may have happened to it only now. */
function locate(node: Node) {
  learn(observer.takeRecords());
  return follow(node);
}

const { insertBefore, removeChild } = Node.prototype;

Node.prototype.removeChild = function <Child extends Node>(child: Child): Child {
  if (child.parentNode === this) return removeChild.call(this, child) as Child;
  locate(child);
  release(child).remove();
  return child;
};

Node.prototype.insertBefore = function <Child extends Node>(node: Child, next: Node | null): Child {
  let place = next;
  if (next && next.parentNode !== this) {
    place = locate(next);
    while (place && place.parentNode !== this) place = place.parentNode;
  }
  return insertBefore.call(this, node, place) as Child;
};
