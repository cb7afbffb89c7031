import { loadBarcodeReader } from './barcode-reader.ts';

/** The light of a camera. */
export interface Torch {
  toggle(): Promise<void>;
}

interface CameraEvents {
  /** Called once if the camera has a light. */
  onTorch: (torch: Torch) => void;
  /** Called once when the video starts. */
  onVideo?: (video: HTMLVideoElement) => void;
  /** Called several times a second while a code is visible. Without it no codes are read. */
  onCode?: ((code: string) => void) | undefined;
}

const restBetweenPictures = 100;

/** Shows the rear camera in a video element, and reads codes from it, until the signal is aborted. */
export async function watchCamera(
  video: HTMLVideoElement,
  signal: AbortSignal,
  { onTorch, onVideo, onCode }: CameraEvents,
): Promise<void> {
  // Small pictures are read faster. Photos need a large one.
  const stream = await openCamera(onCode ? { width: 1280, height: 720 } : { width: 2400, height: 1800 });
  const turnOff = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  signal.addEventListener('abort', turnOff);
  try {
    signal.throwIfAborted();
    video.srcObject = stream;
    await video.play();
    const torch = torchOf(stream);
    if (torch) onTorch(torch);
    onVideo?.(video);
    const read = onCode && (await loadBarcodeReader());
    while (stream.active) {
      const codes = (await read?.(video)) ?? [];
      signal.throwIfAborted();
      const code = codes.map((text) => text.trim()).find(Boolean);
      if (code) onCode?.(code);
      await new Promise((resolve) => setTimeout(resolve, restBetweenPictures));
    }
    throw new Error('The camera was taken away');
  } finally {
    turnOff();
  }
}

async function openCamera({ width, height }: Record<'width' | 'height', number>): Promise<MediaStream> {
  // Browsers offer no cameras to pages with an insecure connection.
  if (!navigator.mediaDevices) throw new DOMException('No access to cameras', 'NotFoundError');
  return navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: width }, height: { ideal: height } },
  });
}

function torchOf(stream: MediaStream): Torch | undefined {
  const [track] = stream.getVideoTracks();
  const abilities: MediaTrackCapabilities & { torch?: boolean } = track?.getCapabilities() ?? {};
  if (!track || !abilities.torch) return undefined;
  let lit = false;
  return {
    async toggle() {
      const light: MediaTrackConstraintSet & { torch: boolean } = { torch: !lit };
      await track.applyConstraints({ advanced: [light] });
      lit = !lit;
    },
  };
}
