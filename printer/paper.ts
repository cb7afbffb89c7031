import { barcodeModules } from '#documents/code-128.ts';
import { qrModules } from '#printing/qr-modules.ts';
import { pngOf } from './png.ts';

interface Letters {
  readonly x: number;
  /** The top of the line. */
  readonly y: number;
  readonly height: number;
  /** The width of the text. Printers' characters have fixed widths. */
  readonly width: number;
  readonly isBold?: boolean;
  /** The alignment within `width`, for printers whose characters differ in width. */
  readonly align?: 'start' | 'middle' | 'end';
}

/** Draws what a printer prints as an SVG picture. */
export class Paper {
  width: number;
  height: number;
  /** The printed texts, without those that were sent as pictures. */
  readonly texts: string[] = [];
  readonly #marks: string[] = [];

  constructor(width: number, height = 0) {
    this.width = width;
    this.height = height;
  }

  get isBlank(): boolean {
    return this.#marks.length === 0;
  }

  write(text: string, { x, y, height, width, isBold, align }: Letters): void {
    if (!text.trim()) return;
    this.texts.push(text);
    const anchor = { start: x, middle: x + width / 2, end: x + width }[align ?? 'start'];
    const place = align
      ? `x="${anchor}" text-anchor="${align}" font-family="sans-serif"`
      : `x="${x}" textLength="${width}" lengthAdjust="spacingAndGlyphs" font-family="monospace"`;
    const weight = isBold ? ' font-weight="bold"' : '';
    this.#marks.push(
      `<text ${place} y="${y + 0.8 * height}" font-size="${height}"${weight} xml:space="preserve">${escaped(text)}</text>`,
    );
  }

  bars(data: string, x: number, y: number, module: number, height: number): void {
    const modules = barcodeModules(data);
    this.#fill(modules.flatMap((isBlack, i) => (isBlack ? [[x + i * module, y, module, height]] : [])));
  }

  qr(data: string, x: number, y: number, module: number): void {
    this.#fill(
      qrModules(data).flatMap((row, r) =>
        row.flatMap((isBlack, c) => (isBlack ? [[x + c * module, y + r * module, module, module]] : [])),
      ),
    );
  }

  /** Draws rows of dots. A set bit is black. */
  picture(rows: Uint8Array, rowBytes: number, x: number, y: number): void {
    const width = rowBytes * 8;
    const height = rows.length / rowBytes;
    const data = pngOf(rows, rowBytes).toString('base64');
    this.#marks.push(
      `<image x="${x}" y="${y}" width="${width}" height="${height}" style="image-rendering:pixelated" href="data:image/png;base64,${data}"/>`,
    );
  }

  svg(): string {
    const size = `width="${this.width}" height="${this.height}"`;
    const paper = `<rect ${size} fill="white"/>`;
    return `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 ${this.width} ${this.height}">${paper}${this.#marks.join('')}</svg>`;
  }

  #fill(boxes: readonly (readonly number[])[]): void {
    const path = boxes.map(([x, y, width, height]) => `M${x} ${y}h${width}v${height}h-${width}z`).join('');
    this.#marks.push(`<path d="${path}" shape-rendering="crispEdges"/>`);
  }
}

/** Removes characters that are not allowed in XML. */
function escaped(text: string): string {
  const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
  return text.replace(/[&<>]/g, (sign) => entities[sign]!).replace(/\p{Cc}/gu, '');
}
