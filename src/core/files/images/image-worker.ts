import { doJobs } from '#platform/run-in-worker.ts';
import type { ImageFormat, RenderedImage, RenderJob } from './render-image.ts';

doJobs(async ({ bytes, formats }: RenderJob): Promise<RenderedImage | undefined> => {
  // Rotates the picture the way the camera was held. The redrawn picture has none of the camera's notes, such as the place.
  const image = await createImageBitmap(new Blob([bytes.slice()]), { imageOrientation: 'from-image' }).catch(
    () => undefined,
  );
  if (!image) return undefined;
  const versions = await Promise.all(formats.map((format) => draw(image, format)));
  return { width: image.width, height: image.height, versions };
});

async function draw(image: ImageBitmap, { longerSide, type, quality }: ImageFormat) {
  const scale = Math.min(1, longerSide / Math.max(image.width, image.height));
  const width = Math.max(1, Math.round(image.width * scale));
  const height = Math.max(1, Math.round(image.height * scale));
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d')!;
  if (type === 'image/jpeg') {
    // A signature has a transparent background, which would turn black in a JPEG.
    context.fillStyle = 'white';
    context.fillRect(0, 0, width, height);
  }
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, width, height);
  const blob = await canvas.convertToBlob({ type, quality });
  return { bytes: new Uint8Array(await blob.arrayBuffer()), width, height };
}
