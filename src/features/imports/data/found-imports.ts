import { ServerNeeded } from '#core/api/server-needed.ts';
import { liveBy } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { importsNeedServer } from '../texts.ts';
import { importApiProvider, type SeenImport } from './import-api.ts';
import type { ImportJob } from './import-job.ts';
import { type ImportChoices, lastImport, openImport } from './import-work.ts';
import { keptChoicesProvider } from './kept-choices.ts';

export interface FoundImports {
  /** An unfinished import, to continue with. */
  readonly open?: SeenImport | undefined;
  /** The choices that were made for it on this device. */
  readonly choices?: ImportChoices | undefined;
  readonly last?: ImportJob | undefined;
}

/** The shop's unfinished and last import. Loaded when the page opens, and whenever the connection is back. */
export const foundImportsProvider = liveBy(
  'foundImports',
  shopIdProvider,
  {},
  async (ref): Promise<FoundImports> => {
    const api = ref.watch(importApiProvider);
    if (!ref.watch(isOnlineProvider)) throw new ServerNeeded(importsNeedServer);
    const jobs = await api.list();
    const open = openImport(jobs);
    const isDecided = open?.status === 'mapping';
    return {
      open: open && (await api.look(open.id)),
      choices: isDecided ? await ref.read(keptChoicesProvider(open.id))?.load() : undefined,
      last: lastImport(jobs),
    };
  },
);
