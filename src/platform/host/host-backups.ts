/*
 * Turns each backup operation into one HTTP request to the host, with the target in the query and
 * the page's id in a header. Failure statuses become the errors that BackupFolders promises, and
 * others a plain Error with the host's text.
 */
import { BackupExistsError, BackupFolderError, type BackupFolders } from '../backup-folders.ts';
import { backupsPath, pageHeader } from './protocol.ts';

/** The backup folders of this machine. Large files pass through without being held in memory. */
export function hostBackups(fetchFromHost: typeof fetch, page: string): BackupFolders {
  async function ask(query: Record<string, string | undefined>, init: RequestInit = {}): Promise<Response> {
    // URLSearchParams would send an undefined value as the text "undefined".
    const given = Object.entries(query).filter((entry): entry is [string, string] => entry[1] !== undefined);
    const path = `${backupsPath}?${new URLSearchParams(given)}`;
    const response = await fetchFromHost(path, { ...init, headers: { [pageHeader]: page } });
    if (response.status === 409 && init.method === 'PUT') throw new BackupExistsError(query.name);
    if (response.status === 422) throw new BackupFolderError(await response.text());
    if (!response.ok) throw new Error(await response.text());
    return response;
  }
  return {
    list: async (folder) => (await ask({ folder })).json(),
    write: async (folder, name, body) => (await ask({ folder, name }, { method: 'PUT', body })).text(),
    read: async (path) => (await ask({ path })).blob(),
    delete: async (path) => void (await ask({ path }, { method: 'DELETE' })),
    // The empty default keeps the parameter in the query. Without it, the request would equal that
    // of list without a folder.
    browse: async (browse = '') => (await ask({ browse })).json(),
  };
}
