import { DeviceLostError } from '#platform/host/device-lost.ts';

/** Opens the app anew. Fails while the host is stopped: the browser would put its own error page in the app's place. */
export async function reloadPage(): Promise<void> {
  await fetch('/', { headers: { accept: 'text/html' } }).catch(() => {
    throw new DeviceLostError('gone');
  });
  location.reload();
}
