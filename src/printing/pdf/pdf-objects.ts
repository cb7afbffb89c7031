import { sumOf } from '#core/data/group-by.ts';
import { deflate } from '#core/zip/deflate.ts';

type Content = readonly (string | Uint8Array<ArrayBuffer>)[];

/** The numbered objects of a PDF file. */
export class PdfObjects {
  readonly #objects: Content[] = [];

  /** Reserves a number for an object that is written later. */
  reserve(): number {
    return this.#objects.push([]);
  }

  fill(id: number, ...content: Content): void {
    this.#objects[id - 1] = content;
  }

  add(...content: Content): number {
    const id = this.reserve();
    this.fill(id, ...content);
    return id;
  }

  /** Adds compressed data with its properties: `addStream('/Type /XObject', bytes)`. */
  async addStream(facts: string, bytes: Uint8Array<ArrayBuffer>): Promise<number> {
    // Very short data would only grow by compression.
    const isPacked = bytes.length > 50;
    const content = isPacked ? await deflate(bytes, 'deflate') : bytes;
    const filter = isPacked ? '/Filter /FlateDecode ' : '';
    return this.add(`<< ${facts} ${filter}/Length ${content.length} >>\nstream\n`, content, '\nendstream');
  }

  async write(catalog: number, about: number): Promise<Uint8Array<ArrayBuffer>> {
    // The second line contains bytes that mark the file as binary.
    const parts: Content[number][] = ['%PDF-1.4\n', Uint8Array.of(0x25, 0xe2, 0xe3, 0xcf, 0xd3, 0x0a)];
    let size = 15;
    const places = this.#objects.map((content, index) => {
      const place = size;
      const whole = [`${index + 1} 0 obj\n`, ...content, '\nendobj\n'];
      parts.push(...whole);
      size += sumOf(whole, (part) => part.length);
      return `${String(place).padStart(10, '0')} 00000 n \n`;
    });
    const count = places.length + 1;
    parts.push(
      `xref\n0 ${count}\n0000000000 65535 f \n${places.join('')}`,
      `trailer\n<< /Size ${count} /Root ${catalog} 0 R /Info ${about} 0 R >>\nstartxref\n${size}\n%%EOF\n`,
    );
    return new Uint8Array(await new Blob(parts).arrayBuffer());
  }
}
