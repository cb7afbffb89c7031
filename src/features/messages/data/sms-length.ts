// One septet each; the extended ones take two. Any other character has the whole text sent as UCS-2, which holds less.
const basic = new Set(
  '@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !"#¤%&\'()*+,-./0123456789:;<=>?¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà',
);
const extended = new Set('^{}\\[~]|€\f');

/**
 * How many SMS the network makes of a text, and charges for.
 *
 *     smsCount('Prêt') // 1
 */
export function smsCount(text: string): number {
  const septets = septetsOf(text);
  return septets === undefined ? parts(text.length, 70, 67) : parts(septets, 160, 153);
}

function septetsOf(text: string): number | undefined {
  let septets = 0;
  for (const character of text) {
    if (basic.has(character)) septets += 1;
    else if (extended.has(character)) septets += 2;
    else return undefined;
  }
  return septets;
}

/** What goes out in several parts has less room in each, as they must find together again. */
function parts(length: number, alone: number, together: number): number {
  return length <= alone ? Math.min(length, 1) : Math.ceil(length / together);
}
