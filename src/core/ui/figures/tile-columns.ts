/** How many tiles to put side by side if this many fit, so that none is alone on the last line. */
export function tileColumns(tiles: number, room: number): number {
  const lines = Math.max(1, Math.ceil(tiles / room));
  const even = Math.max(1, Math.ceil(tiles / lines));
  return even > 2 && tiles % even === 1 ? even - 1 : even;
}
