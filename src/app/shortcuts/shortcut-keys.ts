export type ShellShortcut =
  'newCase' | 'search' | 'scan' | 'goDashboard' | 'goCases' | 'goCustomers' | 'help';

export type KeyPress = Pick<
  KeyboardEvent,
  'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey' | 'repeat' | 'timeStamp'
>;

interface Options {
  /** A dialog or another page stands over the shell. */
  isCovered: () => boolean;
  /** The focus is in a text field. */
  isTyping: () => boolean;
  /** Whether keys without Ctrl are shortcuts, beside the one for the help. */
  singleKeys: () => boolean;
  run: (shortcut: ShellShortcut) => void;
}

/** A key alone is a shortcut only when no other came this close: typing and barcode scanners are faster. */
const ALONE_MS = 100;
const CHORD_MS = 1500;
/** Who asked for the search types on: letters are no shortcuts before its field is there to take them. */
const SEARCH_MS = 1500;

const modifiers = new Set(['Shift', 'Control', 'Alt', 'AltGraph', 'Meta']);

/** Letters go by their place on the keyboard, so that they work with French and Arabic layouts too. */
const chords: Readonly<Record<string, ShellShortcut>> = {
  KeyD: 'goDashboard',
  KeyR: 'goCases',
  KeyC: 'goCustomers',
};

/** Turns key presses into shortcuts: F2 at once, N, "/", "?" and G with a second key when they stand alone. */
export class ShortcutKeys {
  readonly #options: Options;
  #lastPress = Number.NEGATIVE_INFINITY;
  #chordStart = Number.NEGATIVE_INFINITY;
  #searchStart = Number.NEGATIVE_INFINITY;
  #pending: { shortcut: ShellShortcut; timer: ReturnType<typeof setTimeout> } | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  /** Tells whether the key is taken; a single key never is. */
  press(press: KeyPress): boolean {
    if (press.repeat || modifiers.has(press.key)) return false;
    const now = press.timeStamp;
    const follows = now - this.#lastPress < ALONE_MS;
    this.#lastPress = now;
    if (follows) this.stop();
    // A busy machine can be late with it.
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
    // The help is the one place where the others are turned on again.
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

  /** Forgets a key that waits to be alone. */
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
