import { setTimeout } from 'node:timers/promises';
import { Dialog } from '@base-ui/react/dialog';
import type { ReactNode } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { Screen as Page, untilReady } from '#app/pages/screen.tsx';
import { loading } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { ContainerScope } from '#core/providers/react.tsx';
import { ModalScopeContext } from '#core/ui/modal/modal-scope.ts';
import { closeModal, dropModals, type OpenModal, openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { Drawing } from './drawing.ts';

/**
 * A page of the app and the dialogs above it, as somebody at this device uses them. What can be pressed and filled in goes
 * by its test id.
 *
 *     const screen = await Screen.open(device, casePath(id));
 *     await screen.press('case-next'); // opens the diagnosis
 *     await screen.type('diag-1-found', 'Oxydé');
 *     await screen.press('diag-save');
 *     const failures = await screen.close();
 */
export class Screen {
  readonly #device: Container;
  readonly #page: ReactNode;
  /** By the ids of their dialogs. The page has none. */
  readonly #drawings = new Map<string | undefined, Drawing>();
  readonly #pressed = new Set<{ readonly on: string | undefined; readonly ended: Promise<unknown> }>();

  private constructor(device: Container, page: ReactNode) {
    this.#device = device;
    this.#page = page;
  }

  static async open(device: Container, url: string): Promise<Screen> {
    for (let ready = untilReady(device, url); ready; ready = untilReady(device, url)) await ready;
    const screen = new Screen(device, <Page url={url} extra={undefined} />);
    await screen.#look();
    return screen;
  }

  /** The dialog that lies on top. */
  get dialog(): OpenModal | undefined {
    return this.#device.read(openModalsProvider).findLast(({ phase }) => phase === 'open');
  }

  /** What lies on top. */
  get #top(): Drawing {
    const id = this.dialog?.id;
    const drawing = this.#drawings.get(id) ?? new Drawing();
    this.#drawings.set(id, drawing);
    return drawing;
  }

  /** What can be read there, without numbers: another amount makes no other situation, unless it is 0. */
  get words(): string {
    const first = this.#top.markup.replace(/<aside>.*<\/aside>/, '');
    return first
      .replace(/<[^>]+>/g, ' ')
      .replace(/[1-9][\d\s]*/g, 'N')
      .replace(/\s+/g, ' ');
  }

  /** The buttons that can be pressed. */
  get buttons(): string[] {
    return [...this.#top.controls].flatMap(([name, { press }]) => (press ? name : []));
  }

  /** The fields that can be filled in. */
  get fields(): string[] {
    return [...this.#top.controls].flatMap(([name, { type }]) => (type ? name : []));
  }

  valueOf(name: string): unknown {
    return this.#top.controls.get(name)?.value;
  }

  /** Whether it is there, even if it can't be pressed yet. */
  readonly shows = (name: string): boolean => this.#top.controls.has(name);

  readonly has = (name: string): boolean => {
    const control = this.#top.controls.get(name);
    return Boolean(control?.press ?? control?.type);
  };

  /** The parts of names that match, such as `decision-1` of `decision-1-accept`. */
  all(pattern: RegExp): string[] {
    return [...this.#top.controls.keys()].flatMap((name) => pattern.exec(name)?.[0] ?? []);
  }

  /** Presses a button, and waits until that has come to its end or has opened a dialog. */
  async press(name: string): Promise<void> {
    const press = this.#top.controls.get(name)?.press;
    if (!press) throw new Error(`${name} can't be pressed among ${this.buttons.join(', ')}`);
    const pressed = { on: this.dialog?.id, ended: Promise.resolve(press()) };
    this.#pressed.add(pressed);
    void pressed.ended.finally(() => this.#pressed.delete(pressed));
    await this.#untilDone();
    await this.#look();
  }

  async tick(name: string, isTicked: boolean): Promise<void> {
    if (this.#top.controls.get(name)?.value !== isTicked) await this.press(name);
  }

  async type(name: string, value: unknown): Promise<void> {
    this.#top.controls.get(name)!.type!(value);
    await this.#look();
  }

  /** Closes the page with all that is open on it. Returns the failures that people were told of. */
  async close(): Promise<unknown[]> {
    dropModals(this.#device);
    await Promise.all([...this.#pressed].map(({ ended }) => ended));
    const drawings = [...this.#drawings.values()];
    for (const drawing of drawings) drawing.close();
    return drawings.flatMap(({ failures }) => failures);
  }

  /** Draws what lies on top until all of it is there. */
  async #look(): Promise<void> {
    const { dialog } = this;
    const drawing = this.#top;
    const shown = dialog ? <InDialog device={this.#device} dialog={dialog} /> : this.#page;
    const loadingText = this.#device.read(screenTextProvider)(loading);
    do {
      // What was written shows in a moment.
      for (let turn = 0; turn < 3; turn++) await setTimeout(0);
      if (!drawing.isOutdated) continue;
      drawing.draw(() =>
        renderToStaticMarkup(<ContainerScope container={this.#device}>{shown}</ContainerScope>),
      );
    } while (drawing.isOutdated || drawing.isLoading || drawing.markup.includes(loadingText));
  }

  /** What was pressed below the top dialog waits for that. */
  async #untilDone(): Promise<void> {
    for (;;) {
      await Promise.resolve();
      const top = this.dialog?.id;
      const busy = [...this.#pressed].filter(({ on }) => on === top);
      if (busy.length === 0) return;
      let stop = () => {};
      const changed = new Promise<void>((resolve) => {
        stop = this.#device.listen(openModalsProvider, () => this.dialog?.id !== top && resolve());
      });
      await Promise.race([Promise.all(busy.map(({ ended }) => ended)), changed]);
      stop();
    }
  }
}

function InDialog({ device, dialog }: { device: Container; dialog: OpenModal }) {
  const scope = {
    id: dialog.id,
    container: 'dialog' as const,
    popup: { current: null },
    close: (result?: unknown) => closeModal(device, dialog.id, result),
  };
  return (
    <Dialog.Root open>
      <ModalScopeContext value={scope}>{dialog.content}</ModalScopeContext>
    </Dialog.Root>
  );
}
