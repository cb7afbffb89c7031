import { printFrame } from './print-frame.ts';

/** A page as it will look on paper, drawn for a printer. */
export interface PagePicture {
  readonly picture: Blob;
  /** In millimetres. */
  readonly width: number;
  readonly height: number;
}

/**
 * Opens the system's print dialog for pages of the same size. Browsers do not tell whether the user then printed, so the
 * result is true.
 */
export async function printPages(pages: readonly PagePicture[], title: string): Promise<boolean> {
  const [first] = pages;
  if (!first) return false;
  const frame = document.createElement('iframe');
  // A hidden frame cannot be printed.
  frame.style.cssText = 'position: fixed; width: 1px; height: 1px; border: 0; opacity: 0';
  frame.tabIndex = -1;
  frame.ariaHidden = 'true';
  document.body.append(frame);
  const { contentDocument, contentWindow } = frame;
  if (!contentDocument || !contentWindow) return false;
  const size = `${first.width}mm ${first.height}mm`;
  const style = contentDocument.createElement('style');
  style.textContent = `@page { margin: 0; size: ${size} } body { margin: 0 } img { display: block; break-inside: avoid }`;
  const images = pages.map(({ picture, width, height }) => {
    const image = contentDocument.createElement('img');
    image.src = URL.createObjectURL(picture);
    // Slightly cut off, as it would otherwise run over onto another page. Its codes keep their size.
    image.style.cssText = `width: ${width}mm; height: ${height - 0.1}mm; object-fit: none; object-position: 0 0`;
    return image;
  });
  contentDocument.title = title;
  contentDocument.head.append(style);
  contentDocument.body.append(...images);
  const clear = () => {
    for (const { src } of images) URL.revokeObjectURL(src);
    frame.remove();
  };
  contentWindow.addEventListener('afterprint', clear);
  try {
    await Promise.all(images.map((image) => image.decode()));
    printFrame(frame);
  } catch (error) {
    clear();
    throw error;
  }
  return true;
}
