// The widths of the bars and spaces of each symbol, by its value. The last symbol ends a code.
const symbols = (
  '212222 222122 222221 121223 121322 131222 122213 122312 132212 221213 221312 231212 112232 122132 122231 113222 ' +
  '123122 123221 223211 221132 221231 213212 223112 312131 311222 321122 321221 312212 322112 322211 212123 212321 ' +
  '232121 111323 131123 131321 112313 132113 132311 211313 231113 231311 112133 112331 132131 113123 113321 133121 ' +
  '313121 211331 231131 213113 213311 213131 311123 311321 331121 312113 312311 332111 314111 221411 431111 111224 ' +
  '111422 121124 121421 141122 141221 112214 112412 122114 122411 142112 142211 241211 221114 413111 241112 134111 ' +
  '111242 121142 121241 114212 124112 124211 411212 421112 421211 212141 214121 412121 111143 111341 131141 114113 ' +
  '114311 411113 411311 113141 114131 311141 411131 211412 211214 211232 2331112'
).split(' ');

const TO_DIGIT_PAIRS = 99;
const TO_CHARACTERS = 100;
const START_CHARACTERS = 104;
const START_DIGIT_PAIRS = 105;
const END = 106;

/**
 * The Code 128 barcode of a text: one entry for each module (the narrowest width), true where it is black. Empty if the
 * text contains other characters than those on an English keyboard.
 */
export function barcodeModules(text: string): readonly boolean[] {
  if (!/^[ -~]+$/.test(text)) return [];
  const values = valuesOf(text);
  const sum = values.reduce((total, value, place) => total + value * Math.max(place, 1), 0);
  return [...values, sum % 103, END].flatMap((value) =>
    Array.from(symbols[value]!).flatMap((width, place) =>
      Array<boolean>(Number(width)).fill(place % 2 === 0),
    ),
  );
}

/**
 * The values of a text's symbols. Two digits can share a symbol. Switching to pairs saves space for four digits or more
 * at either end, and for six or more in the middle.
 */
function valuesOf(text: string): number[] {
  const values: number[] = [];
  for (const [part] of text.matchAll(/^(?:\d\d){2,}|(?:\d\d){2,}$|(?:\d\d){3,}|./g)) {
    const isPairs = part.length > 1;
    if (values.length === 0) values.push(isPairs ? START_DIGIT_PAIRS : START_CHARACTERS);
    else if (isPairs) values.push(TO_DIGIT_PAIRS);
    if (isPairs) values.push(...part.match(/../g)!.map(Number), TO_CHARACTERS);
    else values.push(part.charCodeAt(0) - 32);
  }
  // The text ends with pairs of digits, so there is nothing to switch back for.
  return values.at(-1) === TO_CHARACTERS && /\d{4}$/.test(text) ? values.slice(0, -1) : values;
}
