/*
 * Holds the state of the import wizard in one `work` object and returns it together with the
 * actions that change it. Local actions such as `choose` merge their fields at once, while
 * requests to the server go through `asking`, whose answers `takeIn` merges into the work. Between
 * requests, a repeated look refreshes the job at the pace that `pauseBeforeLook` gives. A failed
 * request is kept as `problem` and marks the work as in doubt.
 */
import { useState } from 'react';
import { ServerNeeded } from '#core/api/server-needed.ts';
import type { ImportEncoding, ImportType } from '#core/codes/imports.ts';
import { newId } from '#core/data/new-id.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { useKeptDraft } from '#core/ui/form/use-kept-draft.ts';
import { useRepeat } from '#core/ui/timers/use-repeat.ts';
import { pickFiles } from '#platform/pick-files.ts';
import type { FoundImports } from '../data/found-imports.ts';
import { type ImportApi, type ImportUpload, importApiProvider, type SeenImport } from '../data/import-api.ts';
import type { ImportJob } from '../data/import-job.ts';
import {
  type ImportChoices,
  type ImportWork,
  pauseBeforeLook,
  restart,
  takeIn,
} from '../data/import-work.ts';
import { keptChoicesProvider } from '../data/kept-choices.ts';

export type ImportInUse = ReturnType<typeof useImport>;

/** The state of the current import, and everything the user can do with it. */
export function useImport(found: FoundImports | undefined) {
  const container = useContainer();
  const [work, setWork] = useState<ImportWork>({});
  // Merges into the newest state, not the one of this render, because the actions call it after
  // waiting for files or the server.
  const change = (changes: Partial<ImportWork>) => setWork((current) => ({ ...current, ...changes }));

  // Also updated when the connection is back, because the server may have received a file although its answer got lost.
  const [known, setKnown] = useState<FoundImports>();
  // Sets state while rendering, so `known` must be updated too: otherwise the condition would stay
  // true and React would render without end.
  if (found && found !== known) {
    setKnown(found);
    const { open, choices, last } = found;
    // An open import is taken over only while no job is shown, so a later answer does not replace
    // the one in progress. `last` is renewed in both cases.
    const isOpened = open !== undefined && !work.job;
    setWork({ ...(isOpened ? takeIn({}, open) : work), ...(isOpened && choices && { choices }), last });
  }
  const { id: jobId, status } = work.job ?? {};
  const typed = status === 'mapping' ? work.choices : undefined;
  useKeptDraft(useWatch(keptChoicesProvider(jobId ?? '')), typed, jobId !== undefined);

  const asking = useAction(
    async (ask: (api: ImportApi) => Promise<SeenImport>) => {
      change({ problem: undefined });
      try {
        return await ask(container.read(importApiProvider));
      } catch (error) {
        const passes = error instanceof ServerNeeded;
        // After a `ServerNeeded` error the undo may still have arrived, so `isUndoing` stays set.
        // Any other error clears it.
        change({ problem: { error, passes }, isInDoubt: true, ...(!passes && { isUndoing: false }) });
        throw error;
      }
    },
    (seen) => setWork((current) => takeIn(current, seen)),
    { showsError: true },
  );

  // Pauses while an action runs, so that a look does not compete with its answer.
  useRepeat(asking.busy ? undefined : pauseBeforeLook(work), async () => {
    const { job } = work;
    if (!job) return;
    try {
      const seen = await container.read(importApiProvider).look(job.id);
      // Ignores the answer if the import has changed since the request.
      setWork((current) => (current.job === job ? takeIn(current, seen) : current));
    } catch (error) {
      change({ problem: { error, passes: true }, isInDoubt: true });
    }
  });

  const send = (read: () => ImportUpload | Promise<ImportUpload>) =>
    asking.run(async (api) => {
      const sending = await read();
      // Kept before the upload starts, so that `sendAgain` can repeat the same file under the same
      // id after a lost answer.
      change({ sending });
      return api.upload(sending);
    });
  const { type, sending, upload, job, choices, problem } = work;
  return {
    ...work,
    busy: asking.busy,
    choose: (chosen: ImportType) => change({ type: chosen }),
    async pick(): Promise<void> {
      const [file] = await pickFiles({ accept: '.xlsx,.csv,.txt' });
      if (!file || !type) return;
      await send(async () => {
        // The browser cannot read the file again once it was changed on the disk, so a copy is kept.
        const copy = new File([await file.arrayBuffer()], file.name);
        return { id: newId(), type, file: copy, encoding: undefined };
      });
    },
    // Another encoding makes another upload, hence the new id.
    readAs: (encoding: ImportEncoding) => upload && send(() => ({ ...upload, id: newId(), encoding })),
    /** Offered if the file may not have reached the server. */
    sendAgain: sending && problem?.passes ? () => send(() => sending) : undefined,
    decide: (changes: Partial<ImportChoices>) => choices && change({ choices: { ...choices, ...changes } }),
    check: () =>
      job &&
      choices &&
      asking.run(async (api) => {
        const seen = await api.check(job, choices, container.read(shopContextProvider)?.branchId);
        // Removes the result of an earlier check, which belongs to other columns.
        change({ rows: undefined, isBackAtColumns: false });
        // Taken in after the change above, so what this answer brings is not wiped with the old
        // rows.
        return seen;
      }),
    // Does nothing during a request, whose answer could otherwise arrive after the step has
    // changed.
    backToColumns: () => asking.isRunning() || change({ isBackAtColumns: true }),
    run: () => job && asking.run((api) => api.run(job.id)),
    discard: () => job && asking.run((api) => api.cancel(job.id)),
    undo() {
      change({ isUndoing: true });
      return job && asking.run((api) => api.undo(job.id));
    },
    open: (earlier: ImportJob) => asking.run((api) => api.look(earlier.id)),
    restart: () => setWork(restart(work)),
  };
}
