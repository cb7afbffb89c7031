import { sampleShop, sampleStaff } from '../../server/sample/sample-shops.ts';
import { inTime } from '../in-time.ts';
import { connectToTab, type Tab } from '../tab.ts';
import { withBrowserProcess } from '../unwatched-browser.ts';
import { type Outcome, type Prepared, pickPhotos, prepare, type Target } from './in-page.ts';

/** The processor of a cheap phone needs about four times as long. */
const SLOWER = 4;
/** People look at what they see before they go on. */
const REST_MS = 1000;
/** A first copy takes longest, more so on a busy machine. */
const PATIENCE_MS = 600_000;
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
    const opened = await fetch(`${browser}/json/new?about:blank`, { method: 'PUT' });
    const { webSocketDebuggerUrl } = (await opened.json()) as { webSocketDebuggerUrl: string };
    const tab = await connectToTab(webSocketDebuggerUrl);
    const size = { width: 390, height: 844, deviceScaleFactor: 1, mobile: true };
    await tab.send('Emulation.setDeviceMetricsOverride', size);
    await tab.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    await tab.send('Page.enable');
    await tab.send('Page.addScriptToEvaluateOnNewDocument', { source: `(${prepare})()` });
    try {
      return await use(phoneOver(tab));
    } finally {
      tab.close();
    }
  });
}

function phoneOver({ send, run }: Tab): Phone {
  const awaitOutcome = (work: Promise<number>, outcome: Outcome) =>
    inTime(work, PATIENCE_MS, `${JSON.stringify(outcome)} did not come`);
  const seen = (outcome: Outcome) =>
    awaitOutcome(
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
      const awaited = awaitOutcome(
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
