/** The characters on the keys that codes need, without and with Shift: first on an American keyboard, then on a French one. */
const keys: Readonly<Record<string, string>> = {
  Digit1: '1!&1',
  Digit2: '2@é2',
  Digit3: '3#"3',
  Digit4: "4$'4",
  Digit5: '5%(5',
  Digit6: '6^-6',
  Digit7: '7&è7',
  Digit8: '8*_8',
  Digit9: '9(ç9',
  Digit0: '0)à0',
  Minus: '-_)°',
  Equal: '=+=+',
  KeyA: 'aAqQ',
  KeyQ: 'qQaA',
  KeyW: 'wWzZ',
  KeyZ: 'zZwW',
  KeyM: 'mM,?',
  Semicolon: ';:mM',
  Comma: ',<;.',
  Period: '.>:/',
  Slash: '/?!§',
  Space: '    ',
};

export interface KeyPress {
  readonly key: string;
  /** The position of the key, as browsers name it: `KeyQ` is right of Tab. */
  readonly code: string;
  readonly shiftKey: boolean;
}

/**
 * The code that a scanner meant with these keys. A scanner presses keys by their position on the keyboard for which it is set
 * up. If the computer uses another one, `MNT-000042` arrives as `?NT)àààà'é` on a French keyboard, or in Arabic letters.
 */
export function meantByKeys(presses: readonly KeyPress[]): string {
  const typed = presses.map(({ key }) => key).join('');
  const isCode = /^[\w .:/+-]*$/.test(typed) && /[a-z\d]/i.test(typed);
  // These characters without Shift require AltGr, so somebody typed them on a keyboard that they know.
  if (isCode || presses.some(({ key, shiftKey }) => !shiftKey && /[@#{}|~^]/.test(key))) return typed;
  // On a French keyboard, digits need Shift. Without Shift, only two of those keys write characters that codes contain: - and
  // _.
  const isFrench =
    presses.some(({ code, shiftKey }) => shiftKey && code.startsWith('Digit')) &&
    !presses.some(({ code, shiftKey }) => !shiftKey && /^Digit[^68]$/.test(code));
  const meant = presses.map(({ code, shiftKey }) => {
    const letter = /^Key([B-Z])$/.exec(code)?.[1];
    const written = keys[code] ?? (letter && (letter.toLowerCase() + letter).repeat(2));
    return written?.[(isFrench ? 2 : 0) + (shiftKey ? 1 : 0)];
  });
  return meant.includes(undefined) ? typed : meant.join('');
}
