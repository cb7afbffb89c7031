/*
 * Drives the import endpoints of the API as a client would: it uploads a file, sends the column
 * mapping for checking, runs the import and can undo it. Each step sends one request and takes the
 * job out of the answer. All but the upload then poll that job until the server is through with
 * it. The job that one step returns carries the id for the next, and the upload's job also the
 * mapping that the check sends back, so the steps are called in that order.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import type { ImportType } from '#core/codes/imports.ts';
import type { Container } from '#core/providers/index.ts';

export interface ImportAnswer {
  readonly id: string;
  readonly status: string;
  readonly encoding: string | null;
  readonly headers: readonly { readonly name: string; readonly samples: readonly string[] }[];
  readonly fields: readonly { readonly key: string; readonly required: boolean }[];
  readonly mapping: Readonly<Record<string, string>>;
  readonly totals: Readonly<Record<string, number>>;
  readonly has_errors_file: boolean;
  readonly undo_available: boolean;
  readonly same_file_imported_at: string | null;
  readonly branch_id: string | null;
}

interface Choices {
  readonly mapping?: Readonly<Record<string, string>>;
  readonly duplicate_strategy?: string;
  readonly options?: { readonly update_quantities: boolean };
  readonly branch_id?: string | undefined;
}

/**
 * Imports files from a device, as the app does.
 *
 *     const { upload, check, run, undo } = fileImporter(counter);
 *     const done = await run(await check(await upload('customers', bytes)));
 */
export function fileImporter(device: Container) {
  const api = device.read(apiClientProvider);
  // `file` needs `send` for the raw bytes. The rest gets by with `call`, so it also works over a
  // wrapper that has only that method.
  return Object.assign(importsOver(api), {
    /** Downloads a file: `file('/templates/parts?locale=ar')`. */
    async file(path: string): Promise<Uint8Array<ArrayBuffer>> {
      const answer = await api.send({ path: `/api/v1/imports${path}` });
      return new Uint8Array(await answer.arrayBuffer());
    },
  });
}

/** The part of `fileImporter` that only needs an API client. */
export function importsOver(api: Pick<ApiClient, 'call'>) {
  // The cast checks nothing, so an answer of another shape only shows where its fields are read.
  const call = async (method: 'GET' | 'POST' | 'PUT', path: string, body?: unknown) => {
    const request = { method, path: `/api/v1/imports${path}`, body };
    return ((await api.call(request)) as { data: ImportAnswer }).data;
  };

  // Tests the job at hand first, so one that is already done costs no further request. Otherwise
  // it asks again every 5 ms, without a limit, until `isDone` holds.
  async function until(job: ImportAnswer, isDone: (job: ImportAnswer) => boolean): Promise<ImportAnswer> {
    if (isDone(job)) return job;
    await wait(5);
    return until(await call('GET', `/${job.id}`), isDone);
  }

  return {
    call,
    upload(
      type: ImportType,
      content: string | Uint8Array<ArrayBuffer>,
      name = 'fichier.csv',
      encoding?: string,
    ) {
      const form = new FormData();
      form.set('type', type);
      form.set('file', new File([content], name));
      if (encoding) form.set('encoding', encoding);
      return call('POST', '', form);
    },
    async check({ id, mapping }: ImportAnswer, choices: Choices = {}) {
      // `choices` is spread last, so a mapping given there replaces the uploaded one as a whole.
      const asked = { mapping, duplicate_strategy: 'skip', options: {}, ...choices };
      return until(await call('PUT', `/${id}/mapping`, asked), ({ status }) => status !== 'validating');
    },
    /** Also waits for an import that is already running. */
    async run({ id }: Pick<ImportAnswer, 'id'>) {
      // Any status but `running` ends the wait, so callers look at `status` themselves.
      return until(await call('POST', `/${id}/run`, {}), ({ status }) => status !== 'running');
    },
    async undo({ id }: ImportAnswer) {
      const isOver = (job: ImportAnswer) => job.status === 'undone' || job.undo_available;
      return until(await call('POST', `/${id}/undo`, {}), isOver);
    },
  };
}
