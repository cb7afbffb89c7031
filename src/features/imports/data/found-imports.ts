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
  /** Where somebody goes on. */
  readonly open?: SeenImport | undefined;
  /** What they had decided of it. */
  readonly choices?: ImportChoices | undefined;
  readonly last?: ImportJob | undefined;
}

/** What there is of imports when somebody comes to import, and whenever the connection is back. */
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
