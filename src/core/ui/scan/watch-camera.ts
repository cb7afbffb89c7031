import { loadBarcodeReader } from './barcode-reader.ts';

/** The light of a camera. */
export interface Torch {
  toggle(): Promise<void>;
}

interface CameraEvents {
  /** Runs once if the camera has a light. */
  onTorch: (torch: Torch) => void;
  /** Runs once the picture moves. */
  onVideo?: (video: HTMLVideoElement) => void;
  /** Runs several times a second while a code is in sight. Without it nothing is read. */
  onCode?: ((code: string) => void) | undefined;
}

const restBetweenPictures = 100;

/** Shows the camera on the device's back in a video element, and reads the codes that it sees, until the signal ends. */
export async function watchCamera(
  video: HTMLVideoElement,
  signal: AbortSignal,
  { onTorch, onVideo, onCode }: CameraEvents,
): Promise<void> {
  // Codes are read faster from a small picture.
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
  // Browsers hide cameras from pages that come over an insecure connection.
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
