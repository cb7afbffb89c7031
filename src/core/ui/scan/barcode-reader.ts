/*
 * Gives the caller one function that turns the current video picture into barcode texts, whichever
 * reader does the work. The browser's own detector is used if it knows all the formats. Otherwise
 * the bundled module is imported, and each picture is copied through one shared canvas before it
 * is read.
 */
import { cleanedText } from '#core/data/cleaned-text.ts';

/** Returns the texts of the barcodes that are visible in the video. */
type BarcodeReader = (video: HTMLVideoElement) => Promise<string[]>;

/** Some browsers can read barcodes themselves, which is faster. */
interface BarcodeDetector {
  detect(video: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}

declare global {
  interface Window {
    readonly BarcodeDetector?: {
      new (options: { formats: string[] }): BarcodeDetector;
      getSupportedFormats(): Promise<string[]>;
    };
  }
}

const formats = ['code_128', 'code_39', 'ean_13', 'ean_8', 'qr_code'];

export async function loadBarcodeReader(): Promise<BarcodeReader> {
  const supported = (await window.BarcodeDetector?.getSupportedFormats()) ?? [];
  // One missing format is enough to choose the bundled reader, so that the same kinds of code are
  // read everywhere.
  if (window.BarcodeDetector && formats.every((format) => supported.includes(format))) {
    const detector = new window.BarcodeDetector({ formats });
    return async (video) => (await detector.detect(video)).map(({ rawValue }) => cleanedText(rawValue));
  }
  const { readImage } = await import('./bundled-reader.ts');
  const canvas = document.createElement('canvas');
  return (video) => readImage(pictureOf(video, canvas));
}

const enoughPixels = 1280;

function pictureOf(video: HTMLVideoElement, canvas: HTMLCanvasElement): ImageData {
  // Shrinks but never enlarges: 1920 × 1080 becomes 1280 × 720, while 640 × 480 stays as it is.
  const scale = Math.min(1, enoughPixels / Math.max(video.videoWidth, video.videoHeight));
  canvas.width = video.videoWidth * scale;
  canvas.height = video.videoHeight * scale;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  context.drawImage(video, 0, 0, canvas.width, canvas.height);
  return context.getImageData(0, 0, canvas.width, canvas.height);
}
