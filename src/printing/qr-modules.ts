import { correction, generate } from 'lean-qr';

/** A QR code as rows of modules, true where it is black. It can still be read if 15 % of it is damaged. */
export function qrModules(text: string): readonly (readonly boolean[])[] {
  const code = generate(text, { minCorrectionLevel: correction.M, maxCorrectionLevel: correction.M });
  const places = Array.from({ length: code.size }, (_, place) => place);
  return places.map((row) => places.map((column) => code.get(column, row)));
}
