export type ShellShortcut =
  'newCase' | 'search' | 'scan' | 'goDashboard' | 'goCases' | 'goCustomers' | 'help';

export type KeyPress = Pick<
  KeyboardEvent,
  'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey' | 'repeat' | 'timeStamp'
>;

interface Options {
  /** Whether a dialog or another page covers the shell. */
  isCovered: () => boolean;
  /** Whether the focus is in a text field. */
  isTyping: () => boolean;
  /** Whether keys without Ctrl are shortcuts. The key for the help always is. */
  singleKeys: () => boolean;
  run: (shortcut: ShellShortcut) => void;
}

/**
 * A single key only counts as a shortcut if no other key is pressed within this time. People who type and barcode
 * scanners are faster.
 */
const ALONE_MS = 100;
const CHORD_MS = 1500;
/** After a search shortcut, people type at once. Letters are no shortcuts until the search field has appeared. */
const SEARCH_MS = 1500;

const modifiers = new Set(['Shift', 'Control', 'Alt', 'AltGraph', 'Meta']);

/** By their position on the keyboard, so that they work with French and Arabic layouts. */
const chords: Readonly<Record<string, ShellShortcut>> = {
  KeyD: 'goDashboard',
  KeyR: 'goCases',
  KeyC: 'goCustomers',
};

/**
 * Turns key presses into shortcuts. F2 works at once. N, `/`, `?`, and G followed by a second key must be pressed
 * alone.
 */
export class ShortcutKeys {
  readonly #options: Options;
  #lastPress = Number.NEGATIVE_INFINITY;
  #chordStart = Number.NEGATIVE_INFINITY;
  #searchStart = Number.NEGATIVE_INFINITY;
  #pending: { shortcut: ShellShortcut; timer: ReturnType<typeof setTimeout> } | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  /** Handles a key press. Returns whether other handlers should ignore it, which is never the case for single keys. */
  press(press: KeyPress): boolean {
    if (press.repeat || modifiers.has(press.key)) return false;
    const now = press.timeStamp;
    const follows = now - this.#lastPress < ALONE_MS;
    this.#lastPress = now;
    if (follows) this.stop();
    // On a slow device the timer may not have run yet.
    else this.#runPending();
    const { isCovered, isTyping, singleKeys } = this.#options;
    if (isCovered()) return false;
    if (press.ctrlKey || press.metaKey || press.altKey) return false;
    if (press.key === 'F2') {
      this.#run('scan');
      return true;
    }
    if (press.key !== '/' && now - this.#searchStart < SEARCH_MS) return false;
    if (follows || isTyping()) return false;

    const chord = now - this.#chordStart < CHORD_MS ? chords[press.code] : undefined;
    this.#chordStart = Number.NEGATIVE_INFINITY;
    const shortcut = chord ?? singleKeyOf(press);
    // The help also works without single keys, because they can be turned on again there.
    if (shortcut !== 'help' && !singleKeys()) return false;
    if (shortcut) {
      this.#pending = { shortcut, timer: setTimeout(() => this.#runPending(), ALONE_MS) };
    } else if (press.code === 'KeyG' && !press.shiftKey) {
      this.#chordStart = now;
    }
    return false;
  }

  #runPending(): void {
    const shortcut = this.#pending?.shortcut;
    this.stop();
    if (shortcut && !this.#options.isCovered()) this.#run(shortcut);
  }

  #run(shortcut: ShellShortcut): void {
    if (shortcut === 'search' || shortcut === 'scan') this.#searchStart = performance.now();
    this.#options.run(shortcut);
  }

  /** Cancels the shortcut of the last key, if it has not run yet. */
  stop(): void {
    clearTimeout(this.#pending?.timer);
    this.#pending = undefined;
  }
}

function singleKeyOf({ key, code, shiftKey }: KeyPress): ShellShortcut | undefined {
  if (key === '?') return 'help';
  if (key === '/') return 'search';
  return code === 'KeyN' && !shiftKey ? 'newCase' : undefined;
}
