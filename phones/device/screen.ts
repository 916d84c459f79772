import { setTimeout as wait } from 'node:timers/promises';

import type { Foreign, Phone } from './phone';
import { createTextFields } from './textFields';

/** A native view. To the app it is an object without properties. */
export type View = {
  tag: number;
  name: string;
  props: Record<string, Foreign>;
  handle: Foreign;
  children: View[];
  parent: View | null;
};

export type Screen = {
  /** All views, from the lowest to the topmost. */
  views: () => View[];
  textOf: (view: View) => string;
  /** All texts, also those of screens below the one in front. */
  texts: () => string[];
  /** The topmost view with this text, test id or label. */
  find: (name: string) => View | undefined;
  event: (view: View, type: string, body?: object) => void;
  press: (view: View, duration?: number) => Promise<void>;
  /** Android's key: it closes the window in front, or is the app's to act on. */
  pressBack: () => void;
  /** Holds a view whose gesture's functions run in the app's own thread, until something has happened. */
  hold: (view: View, until: () => Promise<unknown>) => Promise<void>;
  /** Types a text in place of what stands in the field. */
  type: (view: View, text: string) => void;
  /** Presses keys where the field's cursor is. */
  add: (view: View, keys: string) => void;
  /** What a text field holds, whatever the app takes it for. */
  read: (view: View) => string;
  /** The system's setting for the size of text changes. */
  resizeText: () => void;
  /** Whether the keyboard is up for the field. */
  hasKeyboard: (view: View) => boolean;
};

const isText = ({ name }: View) => /^(RCTText|RCTVirtualText|RCTSelectableText|Paragraph)$/.test(name);

const GESTURE = { undetermined: 0, began: 2, active: 4, end: 5 };

/** Native views that tell of themselves when they appear. */
const APPEARING: Record<string, string> = {
  ModalHostView: 'topShow',
  RCTModalHostView: 'topShow',
  RNCSafeAreaProvider: 'topInsetsChange',
  RNCWebView: 'topLoadingFinish',
};
const PICTURE = 'ViewManagerAdapter_ExpoImage';

type Tell = (...values: unknown[]) => void;

/** React Native's tree of native views, in which a test looks things up, presses and types. */
export function installScreen(phone: Phone) {
  const { global, window: size } = phone;
  const roots = new Map<number, View[]>();
  const seen = new Set<number>();
  const pictures = new Map<number, string>();
  let handleEvent: (handle: Foreign, type: string, event: Foreign) => void;
  let priority = 0;

  const makeView: (values: View) => View = phone.inside(`(values) => {
    const view = {};
    for (const [name, value] of Object.entries(values))
      Object.defineProperty(view, name, { value, writable: true, enumerable: false });
    return view;
  }`);
  const create = (tag: number, name: string, props: object, handle: Foreign, children: View[] = []) =>
    makeView({ tag, name, props, handle, children, parent: null });
  const clone = (view: View, props: object, children = view.children) =>
    create(view.tag, view.name, { ...view.props, ...props }, view.handle, [...children]);
  const box = [0, 0, size.width, 50];

  global.nativeFabricUIManager = {
    createNode: (tag: number, name: string, _surface: number, props: object, handle: Foreign) =>
      create(tag, name, { ...props }, handle),
    cloneNode: (view: View) => clone(view, {}),
    cloneNodeWithNewChildren: (view: View, children?: View[]) => clone(view, {}, children ?? []),
    cloneNodeWithNewProps: (view: View, props: object) => clone(view, props),
    cloneNodeWithNewChildrenAndProps: (view: View, first: object, second: object) =>
      Array.isArray(first) ? clone(view, second, first) : clone(view, first, (second as View[]) ?? []),
    createChildSet: () => [],
    appendChild(parent: View, child: View) {
      parent.children.push(child);
      return parent;
    },
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    completeRoot(surface: number, set: View[]) {
      roots.set(surface, set);
      fields.draw();
      scheduleLayout();
    },
    registerEventHandler: (handler: typeof handleEvent) => void (handleEvent = handler),
    measure: (_view: View, tell: Tell) => tell(...box, 0, 0),
    measureInWindow: (_view: View, tell: Tell) => tell(...box),
    measureLayout: (_view: View, _relative: View, _fail: Tell, tell: Tell) => tell(...box),
    getBoundingClientRect: () => box,
    getRelativeLayoutMetrics: () => box,
    setNativeProps() {},
    dispatchCommand: (view: View, command: string, args?: Foreign[]) => fields.order(view, command, args),
    sendAccessibilityEvent() {},
    setIsJSResponder() {},
    configureNextLayoutAnimation() {},
    findNodeAtPoint: (_view: View, _x: number, _y: number, tell: Tell) => tell(null),
    findShadowNodeByTag_DEPRECATED: () => null,
    compareDocumentPosition: () => 0,
    unstable_DefaultEventPriority: 0,
    unstable_DiscreteEventPriority: 1,
    unstable_ContinuousEventPriority: 2,
    unstable_IdleEventPriority: 3,
    unstable_getCurrentEventPriority: () => priority,
  };

  function event(view: View, type: string, body: object = {}) {
    priority = 1;
    const details = { timeStamp: performance.now(), target: view.tag, ...body };
    phone.guard(() => handleEvent(view.handle, type, phone.copy(details)))();
    priority = 0;
  }

  // Lists and sheets wait until they are told their size.
  let isLayoutDue = false;
  function scheduleLayout() {
    if (isLayoutDue) return;
    isLayoutDue = true;
    setTimeout(() => {
      isLayoutDue = false;
      if (!phone.isClosed) views().forEach(appear);
    }, 5);
  }
  function lookAt({ name, props }: View) {
    if (props.allowFontScaling) phone.refuse(`${name} is drawn with 12 points: the font scale is 0 here`);
    if (name === 'RNSFullWindowOverlay' && props.width !== size.width)
      phone.refuse(`${name} is ${props.width} wide, in a window of ${size.width}`);
  }
  /** A picture is read, and told of, anew for each size that it is laid out in. */
  function load(view: View) {
    const { source, width, height } = view.props;
    const wanted = JSON.stringify([source, width, height]);
    if (!source?.length || pictures.get(view.tag) === wanted) return;
    pictures.set(view.tag, wanted);
    event(view, 'topLoadStart');
    event(view, 'topLoad', { source: phone.pictureSize });
  }
  function appear(view: View) {
    if (view.name === PICTURE) load(view);
    if (seen.has(view.tag)) return;
    seen.add(view.tag);
    const { onLayout, width, height, flex, newSource } = view.props;
    if (onLayout) {
      const fallback = /Scroll/.test(view.name) || flex ? size.height - 150 : 60;
      const layout = {
        x: 0,
        y: 0,
        width: typeof width === 'number' ? width : size.width,
        height: typeof height === 'number' ? height : fallback,
      };
      event(view, 'topLayout', { layout });
    }
    if (phone.isExtension) lookAt(view);
    const appearing = APPEARING[view.name];
    if (appearing)
      event(view, appearing, {
        url: newSource?.uri,
        title: '',
        loading: false,
        canGoBack: false,
        // Of the window.
        insets: { top: 0, bottom: 34, left: 0, right: 0 },
        frame: { x: 0, y: 0, ...size },
      });
  }

  function views(): View[] {
    const found: View[] = [];
    const visit = (view: View, parent: View | null) => {
      view.parent = parent;
      found.push(view);
      view.children.forEach((child) => visit(child, view));
    };
    for (const set of roots.values()) set.forEach((view) => visit(view, null));
    return found;
  }
  const textOf = (view: View): string =>
    view.name === 'RCTRawText' ? (view.props.text ?? '') : view.children.map(textOf).join('');

  const fields = createTextFields(phone, views, event);
  phone.screen = {
    ...fields,
    views,
    textOf,
    event,
    texts: () =>
      views()
        .filter((view) => isText(view) && !(view.parent && isText(view.parent)))
        .map(textOf)
        .filter(Boolean),
    find: (name) =>
      views().findLast(
        (view) =>
          view.props.testID === name ||
          view.props.accessibilityLabel === name ||
          (isText(view) && textOf(view) === name),
      ),

    async press(view, duration = 0) {
      // Each view at a place of its own: two quick presses in one spot are a double one.
      const [x, y] = [(view.tag * 37) % size.width, (view.tag * 91) % size.height];
      const at = { pageX: x, pageY: y, locationX: 5, locationY: 5, screenX: x, screenY: y, force: 0 };
      const touch = { identifier: 0, timestamp: performance.now(), target: view.tag, ...at };
      const held = { ...touch, touches: [touch], changedTouches: [touch], targetTouches: [touch] };
      event(view, 'topTouchStart', held);
      // On a busy machine even a short wait can last as long as a hold.
      if (duration) await wait(duration);
      event(view, 'topTouchEnd', { ...held, touches: [], targetTouches: [] });
    },

    pressBack() {
      const window = views().findLast(({ name }) => name === 'RCTModalHostView');
      if (window) event(window, 'topRequestClose');
      else phone.emit('hardwareBackPress', null);
    },

    async hold(view, until) {
      const handlerTag = phone.gestures.get(view.tag);
      const move = (oldState: number, state: number) =>
        phone.emit('onGestureHandlerStateChange', {
          handlerTag,
          oldState,
          state,
          numberOfPointers: 1,
          x: 5,
          y: 5,
        });
      move(GESTURE.undetermined, GESTURE.began);
      move(GESTURE.began, GESTURE.active);
      await until();
      move(GESTURE.active, GESTURE.end);
    },
  };
}
