/*
 * Shows export jobs as rows with date, status and size, and fetches a finished file on request.
 * The caller supplies title and file name through functions, so the same list serves accounting
 * exports and shop backups. A press on download goes through useFetching, which picks one of two
 * ways by size: a small file is loaded as bytes and handed to the device under the given name, a
 * large one is opened through a link.
 */
import { mdiDownload } from '@mdi/js';
import { explained } from '#core/api/explained.ts';
import { exportStatuses } from '#core/codes/exports.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { deliverFileProvider, openUrlProvider } from '#core/device/capabilities.ts';
import { type ExportJob, exportsApiProvider, mostExports } from '#core/export/exports-api.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { exportedFile } from '../../../data/exported-file.ts';
import { serverFileSize } from '../../../data/file-size.ts';
import * as texts from './texts.ts';

/** A larger file would not fit into the memory of every device. */
const MOST_HELD = 2 ** 27;

interface ExportJobListProps {
  jobs: readonly ExportJob[];
  title: (job: ExportJob) => string;
  fileName: (job: ExportJob) => string;
}

/** Files that the server is making or has made, with their status. */
export function ExportJobList({ jobs, title, fileName }: ExportJobListProps) {
  const t = useText();
  const format = useFormats();
  // With mostExports or more entries there may be older files that are not listed, so the note
  // says that only the latest are shown.
  return (
    <div data-testid="export-jobs">
      {jobs.map((job) => (
        <ExportJobRow key={job.id} job={job} title={title(job)} fileName={fileName(job)} />
      ))}
      {jobs.length >= mostExports && (
        <Note>{t(texts.latestOnly, { count: format.quantity(mostExports) })}</Note>
      )}
    </div>
  );
}

function ExportJobRow({ job, title, fileName }: { job: ExportJob; title: string; fileName: string }) {
  const t = useText();
  const format = useFormats();
  // Each row has its own action, so busy marks only the row whose file is being fetched.
  const fetching = useFetching();
  // expired wins over the status in the detail line and also hides the button, even if downloadUrl
  // is still set.
  const { id, status, fileSize, createdAt, downloadUrl, expired } = job;
  const state = nameOfCode(t, exportStatuses, status);
  return (
    <SectionRow
      label={title}
      detail={joinFacts([
        createdAt !== undefined && format.dateTime(createdAt),
        expired ? t(texts.expired) : state,
        fileSize !== undefined && serverFileSize(t, fileSize),
      ])}
      end={
        downloadUrl &&
        !expired && (
          <IconButton
            label={t(texts.download)}
            icon={mdiDownload}
            loading={fetching.busy}
            onPress={() => fetching.run(job, fileName)}
            testId={`export-job-${id}-download`}
          />
        )
      }
      testId={`export-job-${id}`}
    />
  );
}

function useFetching() {
  const container = useContainer();
  return useAction(async (job: ExportJob, fileName: string) => {
    const api = container.read(exportsApiProvider);
    const failed = { offline: texts.serverNeeded, other: texts.listNotLoaded };
    // An unknown size counts as 0 and takes the in-memory way. The limit is 134,217,728 bytes, and
    // a file of exactly that size is still held in memory.
    const isLarge = (job.fileSize ?? 0) > MOST_HELD;
    const link = isLarge ? await explained(api.linkTo(job), failed) : undefined;
    if (link) {
      await container.read(openUrlProvider)(link);
      return;
    }
    const bytes = await explained(api.download(job), failed);
    await container.read(deliverFileProvider)(exportedFile(bytes, fileName));
  });
}
