/*
 * Interprets a receipt job byte by byte and draws it on a Paper that grows in height as things are
 * printed. Settings such as alignment stay in #state for whatever follows, and text waits in #line
 * until a line feed. A cut or an opening till hands the piece so far to the done callback. An
 * unknown command or a job that ends too early throws, and the unfinished piece can then be
 * fetched with tearOff.
 */
import { readWindows1252 } from '#core/data/windows-1252.ts';
import { barcodeModules } from '#documents/code-128.ts';
import { qrModules } from '#printing/qr-modules.ts';
import { Paper } from '../paper.ts';
import type { BytesReader } from './bytes-reader.ts';

// The ESC/POS commands that the app uses, for a receipt printer with 203 dots per inch and paper of 80 mm.

const ROLL = 576;
const LINE = 30;

/**
 * The settings after a reset. They have to be cloned, because #group changes the nested objects in
 * place.
 */
const plain = {
  align: 0,
  isBold: false,
  isSmall: false,
  scale: { x: 1, y: 1 },
  barcode: { height: 162, module: 3, hasText: false },
  qr: { module: 3, data: '' },
};

/** Prints on a roll, and reports each piece that is cut off. */
export class EscPosPrinter {
  readonly #done: (paper: Paper) => void;
  #paper = new Paper(ROLL);
  #state = structuredClone(plain);
  #line: number[] = [];

  constructor(done: (paper: Paper) => void) {
    this.#done = done;
  }

  run(job: BytesReader): void {
    while (!job.isAtEnd) this.#read(job);
  }

  /** Cuts off the paper if anything is printed on it. */
  finish(): void {
    // The paper is replaced even when it is blank, so mere line feeds leave no piece behind.
    const paper = this.tearOff();
    if (!paper.isBlank) this.#done(paper);
  }

  /** Returns the current piece of paper, and begins a new one. */
  tearOff(): Paper {
    const paper = this.#paper;
    this.#paper = new Paper(ROLL);
    return paper;
  }

  #read(job: BytesReader): void {
    const byte = job.byte();
    if (byte === 0x0a) this.#writeLine();
    else if (byte === 0x1b) this.#escape(job);
    else if (byte === 0x1d) this.#group(job);
    else if (byte >= 0x20) this.#line.push(byte);
    else throw new Error(`Unknown command ${hex(byte)}`);
  }

  #escape(job: BytesReader): void {
    const command = String.fromCharCode(job.byte());
    // This command has no argument, so it must return before the next byte is taken. The paper and
    // any waiting text stay as they are.
    if (command === '@') {
      this.#state = structuredClone(plain);
      return;
    }
    const value = job.byte();
    if (command === 'a') this.#state.align = value;
    else if (command === 'E') this.#state.isBold = value === 1;
    else if (command === 'M') this.#state.isSmall = value === 1;
    else if (command === 'd') this.#paper.height += value * LINE;
    else if (command === 'p') this.#openDrawer(job);
    else if (command !== 't' || value !== 16) throw new Error(`Unknown command ESC ${command} ${value}`);
  }

  #group(job: BytesReader): void {
    const command = String.fromCharCode(job.byte());
    const { barcode, scale } = this.#state;
    switch (command) {
      case '!': {
        const sizes = job.byte();
        // The high four bits hold the extra width, the low four the extra height: 0x11 gives 2 by
        // 2, and 0 gives 1 by 1.
        scale.x = (sizes >> 4) + 1;
        scale.y = (sizes & 15) + 1;
        break;
      }
      case 'h':
        barcode.height = job.byte();
        break;
      case 'w':
        barcode.module = job.byte();
        break;
      case 'H':
        barcode.hasText = job.byte() === 2;
        break;
      case 'k':
        this.#printBarcode(job);
        break;
      case '(':
        this.#readQr(job);
        break;
      case 'v':
        this.#printPicture(job);
        break;
      case 'V':
        // The kind of cut makes no difference here, but its byte must be consumed, or it would be
        // read as the next command.
        job.byte();
        this.finish();
        break;
      case '\f':
        this.finish();
        break;
      default:
        throw new Error(`Unknown command GS ${command}`);
    }
  }

  #writeLine(): void {
    // The style in force at the line feed applies to the whole line.
    const { isSmall, isBold, scale } = this.#state;
    const text = readWindows1252(Uint8Array.from(this.#line));
    this.#line = [];
    // Ten characters of normal size at double width take 10 × 12 × 2 = 240 dots.
    const width = text.length * (isSmall ? 9 : 12) * scale.x;
    const height = (isSmall ? 17 : 24) * scale.y;
    this.#paper.write(text, { x: this.#start(width), y: this.#paper.height, width, height, isBold });
    // An empty line still moves down by 30 dots, and one of double height by 48 + 6 = 54.
    this.#paper.height += Math.max(LINE, height + 6);
  }

  #printBarcode(job: BytesReader): void {
    const [kind, length] = job.take(2);
    const data = job.take(length!).toString('latin1');
    if (kind !== 73 || !data.startsWith('{B')) throw new Error('Unknown kind of barcode');
    const { module, height, hasText } = this.#state.barcode;
    // The length counts the two characters of the code set prefix, which is not part of the
    // encoded text.
    const text = data.slice(2);
    const width = barcodeModules(text).length * module;
    if (width > ROLL) throw new Error('A barcode wider than the paper, which printers leave out');
    this.#paper.bars(text, this.#start(width), this.#paper.height, module, height);
    this.#paper.height += height + 4;
    if (!hasText) return;
    // The caption goes through the line buffer, so it follows the current alignment and text size.
    this.#line = [...Buffer.from(text, 'latin1')];
    this.#writeLine();
  }

  #readQr(job: BytesReader): void {
    if (job.byte() !== 0x6b) throw new Error('Unknown command GS (');
    const [, command, ...values] = job.take(job.number());
    const { qr } = this.#state;
    if (command === 0x43) qr.module = values[0]!;
    // The first value is skipped, and the rest is UTF-8. Data and module size are only stored
    // until 0x51 prints them.
    if (command === 0x50) qr.data = Buffer.from(values.slice(1)).toString();
    if (command !== 0x51) return;
    const size = qrModules(qr.data).length * qr.module;
    this.#paper.qr(qr.data, this.#start(size), this.#paper.height, qr.module);
    this.#paper.height += size + 4;
  }

  #printPicture(job: BytesReader): void {
    job.take(2);
    const rowBytes = job.number();
    const rows = job.number();
    const data = job.take(rowBytes * rows);
    // A narrower picture was made for narrower paper.
    if (this.#paper.isBlank) this.#paper.width = rowBytes * 8;
    this.#paper.picture(data, rowBytes, 0, this.#paper.height);
    this.#paper.height += rows;
  }

  #openDrawer(job: BytesReader): void {
    // The first of the three argument bytes was already taken by #escape.
    job.take(2);
    // Reports the receipt before the note, so that they appear in the order of the job.
    this.finish();
    const note = new Paper(ROLL, 40);
    note.write('[ The till opens ]', { x: 0, y: 8, width: 216, height: 24 });
    this.#done(note);
  }

  #start(width: number): number {
    // With 240 dots of text, an align of 0, 1 or 2 gives 0, 168 or 336. Content wider than the
    // roll starts at 0.
    return Math.max(0, Math.round(((ROLL - width) * this.#state.align) / 2));
  }
}

function hex(byte: number): string {
  return byte.toString(16).padStart(2, '0').toUpperCase();
}
