/*
 * Keeps the app's files on the host by HTTP: the method chooses the operation, and the query names
 * the file or folder. All requests go through one helper, which turns statuses into results or
 * errors.
 */
import { FileLengthError, type FileStore } from '../file-store.ts';
import { filesPath, pageHeader } from './protocol.ts';

export function hostFiles(fetchFromHost: typeof fetch, page: string): FileStore {
  async function ask(query: Record<string, string>, init: RequestInit = {}): Promise<Response | undefined> {
    const path = `${filesPath}?${new URLSearchParams(query)}`;
    const response = await fetchFromHost(path, { ...init, headers: { [pageHeader]: page } });
    // So a missing file reads as undefined, a missing folder lists as empty, and deleting what is
    // not there succeeds.
    if (response.status === 404) return undefined;
    if (response.status === 416) throw new FileLengthError();
    if (!response.ok) throw new Error(await response.text());
    return response;
  }
  return {
    async read(name) {
      const response = await ask({ name });
      return response && new Uint8Array(await response.arrayBuffer());
    },
    async write(name, bytes) {
      await ask({ name }, { method: 'PUT', body: asBlob(bytes) });
    },
    async append(name, bytes, length) {
      // The expected length goes along for the host to compare. Its status 416 comes back as a
      // FileLengthError.
      await ask({ name, length: String(length) }, { method: 'PATCH', body: asBlob(bytes) });
    },
    async delete(name) {
      await ask({ name }, { method: 'DELETE' });
    },
    async list(folder) {
      return (await ask({ folder }))?.json() ?? [];
    },
  };
}

/** Chromium takes eight times as long to send plain bytes, and freezes the page meanwhile. */
function asBlob(bytes: Uint8Array): Blob {
  return new Blob([bytes.slice()]);
}
