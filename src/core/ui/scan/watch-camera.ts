import { loadBarcodeReader } from './barcode-reader.ts';

/** The light of a camera. */
export interface Torch {
  toggle(): Promise<void>;
}

interface CameraEvents {
  /** Runs once if the camera has a light. */
  onTorch: (torch: Torch) => void;
  /** Runs several times a second while a code is in sight. */
  onCode: (code: string) => void;
}

const restBetweenPictures = 100;

/** Shows the camera on the device's back in a video element, and reads what it sees, until the signal ends. */
export async function watchCamera(
  video: HTMLVideoElement,
  signal: AbortSignal,
  { onTorch, onCode }: CameraEvents,
): Promise<void> {
  const stream = await openCamera();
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
    const read = await loadBarcodeReader();
    while (stream.active) {
      const codes = await read(video);
      signal.throwIfAborted();
      const code = codes.map((text) => text.trim()).find(Boolean);
      if (code) onCode(code);
      await new Promise((resolve) => setTimeout(resolve, restBetweenPictures));
    }
    throw new Error('The camera was taken away');
  } finally {
    turnOff();
  }
}

async function openCamera(): Promise<MediaStream> {
  // Browsers hide cameras from pages that come over an insecure connection.
  if (!navigator.mediaDevices) throw new DOMException('No access to cameras', 'NotFoundError');
  return navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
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
