// The characters of the standard SMS alphabet, which take one unit each. The extended ones take two. With any other
// character, the whole text is sent as UCS-2, and fewer characters fit into an SMS.
const basic = new Set(
  '@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !"#¤%&\'()*+,-./0123456789:;<=>?¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà',
);
const extended = new Set('^{}\\[~]|€\f');

/**
 * How many SMS a text needs, each of which costs money.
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

/** Parts of a long text have less space, because they also contain their order. */
function parts(length: number, alone: number, together: number): number {
  return length <= alone ? Math.min(length, 1) : Math.ceil(length / together);
}
