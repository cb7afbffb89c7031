/*
 * Converts pages of marks to the objects of a PDF file. The contents of the pages are written
 * first, and they collect the drawings they need in a shared map. Only then can the resources list
 * these drawings, followed by the page tree, the catalog and the title. Marks are measured from
 * the top of the page and are converted to PDF coordinates as their commands are written.
 */
import { toHex } from '#core/data/hex.ts';
import { pdfBytes, pdfEncoding } from '../fonts/pdf-fonts.ts';
import { type Mark, placedBars, placedRuns, type TextRun } from '../layout/marks.ts';
import type { Page } from './page.ts';
import { PdfObjects } from './pdf-objects.ts';
import { type DrawnMark, type PlaceDrawing, placePicture } from './place-picture.ts';

/**
 * Writes pages as a PDF file. A repeated page is stored only once.
 *
 *     await writePdf([...pages, ...pages], 'MNT-000123')
 *
 * `placeDrawing` draws text that the PDF's fonts cannot show. The server passes its own, because it has no canvas.
 */
export async function writePdf(
  pages: readonly Page[],
  title = '',
  placeDrawing: PlaceDrawing = placePicture,
): Promise<Uint8Array<ArrayBuffer>> {
  const file = new PdfObjects();
  const fonts = ['Helvetica', 'Helvetica-Bold'].map((name) =>
    file.add(`<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding ${pdfEncoding} >>`),
  );
  // Holds promises instead of numbers, so that a drawing requested again while it is still being
  // stored can be shared.
  const drawings = new Map<string, Promise<number>>();
  const place: Place = (mark) => placeDrawing(mark, file, drawings);
  const contents = new Map<Page, Promise<number>>();
  const contentOf = (page: Page) => {
    // Pages are compared by identity, so copies share their content only if they are the same
    // object. The promise is stored before anything is awaited, which lets a repeated page find it
    // at once.
    const content = contents.get(page) ?? writeContent(page, file, place);
    contents.set(page, content);
    return content;
  };
  const drawn = await Promise.all(pages.map(contentOf));

  // Must wait for the contents above, because drawings are added to the map while these are
  // written.
  const names = await Promise.all(drawings.values());
  const resources = file.add(
    `<< /Font << /F0 ${fonts[0]} 0 R /F1 ${fonts[1]} 0 R >> /XObject << ${names.map((id) => `/P${id} ${id} 0 R`).join(' ')} >> >>`,
  );
  // The pages name the tree as their parent and the tree lists the pages, so its number is needed
  // before its content is known.
  const tree = file.reserve();
  const leaves = pages.map(({ width, height }, index) =>
    file.add(
      `<< /Type /Page /Parent ${tree} 0 R /MediaBox [0 0 ${short(width)} ${short(height)}] /Resources ${resources} 0 R /Contents ${drawn[index]} 0 R >>`,
    ),
  );
  file.fill(
    tree,
    `<< /Type /Pages /Count ${leaves.length} /Kids [${leaves.map((id) => `${id} 0 R`).join(' ')}] >>`,
  );
  const catalog = file.add(`<< /Type /Catalog /Pages ${tree} 0 R >>`);
  const about = file.add(`<< /Title <${utf16(title)}> >>`);
  return file.write(catalog, about);
}

type Place = (mark: DrawnMark) => ReturnType<PlaceDrawing>;

async function writeContent(page: Page, file: PdfObjects, place: Place): Promise<number> {
  const marks = await Promise.all(page.marks.map((mark) => commandsOf(mark, page.height, place)));
  // The watermark comes first, so that the other marks cover it. A page height of 0 keeps its
  // position relative to the origin, which is then moved to the middle of the page.
  const under = page.watermark ? [turned(await commandsOf(page.watermark, 0, place), page)] : [];
  return file.addStream('', new TextEncoder().encode([...under, ...marks].join('\n')));
}

/** PDF files measure from the bottom of the page. */
async function commandsOf(mark: Mark, pageHeight: number, place: Place): Promise<string> {
  if (mark.kind === 'bars') {
    // A rectangle starts at its lower edge in PDF. On a page 842 points high, a bar at 100 with a
    // height of 20 starts at 722.
    const bars = placedBars(mark).map(({ x, y, width, height }) =>
      [x, pageHeight - y - height, width, height, 're'].map(short).join(' '),
    );
    return `${short(mark.shade ?? 0)} g ${bars.join(' ')} f`;
  }
  if (mark.kind === 'text') {
    // Runs are decided one by one, so a line can mix PDF fonts with drawings. Each drawing gets a
    // single run and that run's own position and width.
    const runs = placedRuns(mark).map((run) =>
      run.font.family === 'helvetica'
        ? textCommands(run, run.x, pageHeight - mark.y, mark.shade)
        : drawingCommands({ ...mark, runs: [run], x: run.x, width: run.width }, pageHeight, place),
    );
    return (await Promise.all(runs)).join('\n');
  }
  return drawingCommands(mark, pageHeight, place);
}

function textCommands({ text, font }: TextRun, x: number, y: number, shade = 0): string {
  const place = `/F${font.isBold ? 1 : 0} ${short(font.size)} Tf ${short(x)} ${short(y)} Td`;
  return `${short(shade)} g BT ${place} <${toHex(Uint8Array.from(pdfBytes(text)))}> Tj ET`;
}

async function drawingCommands(mark: DrawnMark, pageHeight: number, place: Place): Promise<string> {
  const { x, y, width, height, id } = await place(mark);
  // An image in PDF fills a square of one unit, so the matrix stretches it to its size and moves
  // it to its lower left corner. `q` and `Q` keep this from affecting later marks.
  return `q ${[width, 0, 0, height, x, pageHeight - y - height].map(short).join(' ')} cm /P${id} Do Q`;
}

/** Rotates the watermark so that it rises from the lower left corner. */
function turned(commands: string, { width, height }: Page): string {
  // Sine and cosine of 45 degrees are equal, so one number serves for the whole rotation.
  const part = short(Math.SQRT1_2);
  return `q ${part} ${part} -${part} ${part} ${short(width / 2)} ${short(height / 2)} cm ${commands} Q`;
}

/**
 * Rounds to three decimals and lets operators such as `re` pass unchanged.
 */
function short(value: number | string): string {
  return typeof value === 'string' ? value : String(Math.round(value * 1000) / 1000);
}

/**
 * The leading `feff` tells readers that the title is UTF-16, so `é` becomes `feff00e9`. Characters
 * outside the basic plane keep their two units.
 */
function utf16(text: string): string {
  const units = Array.from({ length: text.length }, (_, index) => text.charCodeAt(index));
  return [0xfeff, ...units].map((unit) => unit.toString(16).padStart(4, '0')).join('');
}
