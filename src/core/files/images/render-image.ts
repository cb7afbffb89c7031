import { service } from '#core/providers/index.ts';
import { runInWorker } from '#platform/run-in-worker.ts';
import type { Bytes } from '../seal.ts';

/** How a picture is redrawn. It can become smaller, but never larger. */
export interface ImageFormat {
  readonly longerSide: number;
  readonly type: 'image/jpeg' | 'image/png';
  readonly quality: number;
}

export interface RenderJob {
  readonly bytes: Uint8Array;
  readonly formats: readonly ImageFormat[];
}

/** The picture's own size when upright, and its versions in the order of the requested formats. */
export interface RenderedImage {
  readonly width: number;
  readonly height: number;
  readonly versions: readonly { readonly bytes: Bytes; readonly width: number; readonly height: number }[];
}

/** Undefined if the bytes are no picture, or of a kind that this browser does not know. */
export type RenderImage = (job: RenderJob) => Promise<RenderedImage | undefined>;

export const renderImageProvider = service(
  'renderImage',
  (): RenderImage => (typeof Worker === 'undefined' ? async () => undefined : inWorker),
);

function inWorker(job: RenderJob): Promise<RenderedImage | undefined> {
  return runInWorker(new Worker(new URL('./image-worker.ts', import.meta.url), { type: 'module' }), job);
}
