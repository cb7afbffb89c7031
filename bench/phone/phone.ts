import { WebSocket } from 'ws';
import { sampleShop, sampleStaff } from '../../server/sample/sample-shops.ts';
import { withBrowserProcess } from '../unwatched-browser.ts';
import { type Outcome, type Prepared, pickPhotos, prepare, type Target } from './in-page.ts';

/** The processor of a cheap phone needs about four times as long. */
const SLOWER = 4;
/** People look at what they see before they go on. */
const REST_MS = 1000;
/** A first copy takes longest. */
const PATIENCE_MS = 180_000;
/** Whoever sees nothing happen touches again: what arrived just then may have moved things under the finger. */
const AGAIN_MS = 5000;

export interface Phone {
  /** Signs the owner of the sample shop in. From then on, the phone is slow. */
  signIn(address: string): Promise<void>;
  /** Opens an address. Returns the ms until `first` stands in a picture on the screen. */
  open(address: string, first: Target): Promise<number>;
  /** Touches something. Returns the ms from the end of the touch until the outcome stands in a picture on the screen. */
  touch(pressed: Target, outcome: Outcome): Promise<number>;
  fill(testId: string, text: string): Promise<void>;
  /** The longest time, in ms, for which the page did not react since this was last asked. */
  longestTask(): Promise<number>;
}

/**
 * Opens a page as on a cheap phone: its size, real touches and a slow processor. Playwright does not drive it, as it listens to
 * everything that a page sends and loads.
 */
export function withPhone<T>(use: (phone: Phone) => Promise<T>): Promise<T> {
  return withBrowserProcess(async (browser) => {
    const tab = await fetch(`${browser}/json/new?about:blank`, { method: 'PUT' });
    const { webSocketDebuggerUrl } = (await tab.json()) as { webSocketDebuggerUrl: string };
    const { send, close } = await connect(webSocketDebuggerUrl);
    const size = { width: 390, height: 844, deviceScaleFactor: 1, mobile: true };
    await send('Emulation.setDeviceMetricsOverride', size);
    await send('Emulation.setTouchEmulationEnabled', { enabled: true });
    await send('Page.enable');
    await send('Page.addScriptToEvaluateOnNewDocument', { source: `(${prepare})()` });
    try {
      return await use(phoneOver(send));
    } finally {
      close();
    }
  });
}

function phoneOver(send: Send): Phone {
  /** Runs a function in the page. It can only use what the page has. */
  async function run<T, A extends readonly unknown[]>(
    work: (...args: A) => T,
    ...args: A
  ): Promise<Awaited<T>> {
    const expression = `(${work})(...${JSON.stringify(args)})`;
    const told = await send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true });
    const { result, exceptionDetails: failure } = told as Evaluated<Awaited<T>>;
    if (failure) throw new Error(failure.exception?.description ?? failure.text);
    return result.value;
  }
  const seen = (outcome: Outcome) =>
    inTime(
      run((outcome) => page.seen(outcome), outcome),
      outcome,
    );

  const phone: Phone = {
    async signIn(address) {
      const { phone: number, password } = sampleStaff.owner;
      await phone.open(address, 'auth.welcome.login');
      await phone.touch('auth.welcome.login', 'auth.phone');
      await phone.fill('auth.phone', number);
      await phone.fill('auth.login.password', password);
      await phone.touch('auth.login.submit', `auth.shop.${sampleShop.id}`);
      await phone.touch(`auth.shop.${sampleShop.id}`, 'dashboard-counters');
      await send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
    },
    async open(address, first) {
      await send('Page.navigate', { url: address });
      const ms = await seen(first);
      await run(pickPhotos);
      return ms;
    },
    async touch(pressed, outcome) {
      await seen(pressed);
      await pause(REST_MS);
      await run((outcome) => page.expectAfterTouch(outcome), outcome);
      const awaited = inTime(
        run(() => page.awaited!),
        outcome,
      );
      let isDone = false;
      while (!isDone) {
        const place = await run((pressed) => page.placeOf(pressed), pressed);
        if (place) {
          await send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place] });
          await send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
        }
        isDone = await Promise.race([awaited.then(() => true), pause(AGAIN_MS).then(() => false)]);
      }
      return awaited;
    },
    async fill(testId, text) {
      await seen(testId);
      await run((testId) => page.focusOn(testId), testId);
      await send('Input.insertText', { text });
    },
    longestTask: () =>
      run(() => {
        const longest = page.longestTask;
        page.longestTask = 0;
        return longest;
      }),
  };
  return phone;
}

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** In the page. */
declare const page: Prepared;

async function inTime<T>(work: Promise<T>, awaited: Outcome): Promise<T> {
  let giveUp: ReturnType<typeof setTimeout> | undefined;
  const tooLong = new Promise<never>((_, reject) => {
    giveUp = setTimeout(() => reject(new Error(`${JSON.stringify(awaited)} did not come`)), PATIENCE_MS);
  });
  return Promise.race([work, tooLong]).finally(() => clearTimeout(giveUp));
}

type Send = (method: string, params?: object) => Promise<unknown>;

interface Evaluated<T> {
  readonly result: { readonly value: T };
  readonly exceptionDetails?: {
    readonly text: string;
    readonly exception?: { readonly description?: string };
  };
}

interface Answer {
  readonly id: number;
  readonly result: unknown;
  readonly error?: { readonly message: string };
}

/** Speaks to a tab by the browser's own protocol. */
async function connect(address: string): Promise<{ send: Send; close: () => void }> {
  const socket = new WebSocket(address, { perMessageDeflate: false });
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));
  const waiting = new Map<number, (answer: Answer) => void>();
  socket.on('message', (data) => {
    const answer = JSON.parse(String(data)) as Answer;
    waiting.get(answer.id)?.(answer);
    waiting.delete(answer.id);
  });
  let latest = 0;
  return {
    close: () => socket.close(),
    send: (method, params = {}) =>
      new Promise((resolve, reject) => {
        const id = ++latest;
        waiting.set(id, ({ result, error }) =>
          error ? reject(new Error(`${method}: ${error.message}`)) : resolve(result),
        );
        socket.send(JSON.stringify({ id, method, params }));
      }),
  };
}
