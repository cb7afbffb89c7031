/** An element by its test id (`report-card-*` is the first that begins so), or a button by its words. */
export type Target = string | { readonly button: string };

/** What a touch leads to: something appears, or says something else. */
export type Outcome = Target | { readonly changed: string };

/** What `prepare` gives the page. */
export interface Prepared {
  /** Resolves to the time since the page began to load, once the outcome stands in a picture on the screen. */
  seen(outcome: Outcome): Promise<number>;
  /** Undefined if the element has gone. */
  placeOf(target: Target): { readonly x: number; readonly y: number } | undefined;
  focusOn(testId: string): void;
  expectAfterTouch(outcome: Outcome): void;
  /** The time from the end of the touch to its outcome. */
  awaited?: Promise<number>;
  longestTask: number;
}

/** Runs in the page, before the app's own code. */
export function prepare(): void {
  const visible = (target: Target) => {
    const isButton = typeof target === 'object';
    const selector = isButton
      ? 'button'
      : target.endsWith('*')
        ? `[data-testid^="${target.slice(0, -1)}"]`
        : `[data-testid="${target}"]`;
    return [...document.querySelectorAll<HTMLElement>(selector)].find(
      (element) =>
        // Asking whether it is visible would have the page laid out once more.
        !element.closest('[hidden], [style*="display: none"]') &&
        (!isButton || element.textContent.includes(target.button)),
    );
  };
  let before: string | undefined;
  const isSeen = (outcome: Outcome) => {
    if (typeof outcome === 'string' || 'button' in outcome) return visible(outcome) !== undefined;
    const text = visible(outcome.changed)?.textContent;
    return text !== undefined && text !== before;
  };
  const nextPicture = () =>
    new Promise<number>((resolve) =>
      requestAnimationFrame(() => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => resolve(performance.now());
        port2.postMessage(0);
      }),
    );
  const change = () =>
    new Promise<void>((resolve) => {
      const observer = new MutationObserver(() => {
        observer.disconnect();
        resolve();
      });
      observer.observe(document, { childList: true, subtree: true, characterData: true, attributes: true });
    });
  let touchedAt = 0;
  addEventListener('touchend', ({ timeStamp }) => (touchedAt = timeStamp), { capture: true, passive: true });
  const page: Prepared = {
    longestTask: 0,
    async seen(outcome) {
      while (!isSeen(outcome)) await change();
      return nextPicture();
    },
    placeOf(target) {
      const element = visible(target);
      if (!element) return undefined;
      element.scrollIntoView({ block: 'center' });
      const { x, y, width, height } = element.getBoundingClientRect();
      return { x: x + width / 2, y: y + height / 2 };
    },
    focusOn(testId) {
      const element = visible(testId)!;
      const field = element.matches('input, textarea') ? element : element.querySelector('input, textarea');
      (field as HTMLInputElement).focus();
      (field as HTMLInputElement).select();
    },
    expectAfterTouch(outcome) {
      if (typeof outcome === 'object' && 'changed' in outcome) before = visible(outcome.changed)?.textContent;
      page.awaited = page.seen(outcome).then((at) => at - touchedAt);
    },
  };
  Object.assign(window, { page });
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) page.longestTask = Math.max(page.longestTask, duration);
  }).observe({ type: 'longtask' });
}

/** Runs in the page. From now on, whoever is asked for a file picks a photo of 12 megapixels. */
export async function pickPhotos(): Promise<void> {
  const canvas = new OffscreenCanvas(4000, 3000);
  const context = canvas.getContext('2d')!;
  for (let place = 0; place < 4000; place++) {
    context.fillStyle = `hsl(${(place * 37) % 360} 60% ${30 + (place % 50)}%)`;
    context.fillRect((place * 7919) % 4000, (place * 104_729) % 3000, 300, 200);
  }
  const photo = new File([await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 })], 'photo.jpg', {
    type: 'image/jpeg',
  });
  HTMLInputElement.prototype.click = function pick() {
    const picked = new DataTransfer();
    picked.items.add(photo);
    this.files = picked.files;
    this.dispatchEvent(new Event('change'));
  };
}
