import { mdiDownload } from '@mdi/js';
import { exportStatuses } from '#core/codes/exports.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { type ExportJob, exportsApiProvider } from '#core/export/exports-api.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { explained } from '../../../../../core/api/explained.ts';
import { exportedFile } from '../../../data/exported-file.ts';
import { serverFileSize } from '../../../data/file-size.ts';
import * as texts from './texts.ts';

interface ExportJobListProps {
  jobs: readonly ExportJob[];
  title: (job: ExportJob) => string;
  fileName: (job: ExportJob) => string;
}

/** Files that the server is making or has made, with their status. */
export function ExportJobList({ jobs, title, fileName }: ExportJobListProps) {
  return (
    <div data-testid="export-jobs">
      {jobs.map((job) => (
        <ExportJobRow key={job.id} job={job} title={title(job)} fileName={fileName(job)} />
      ))}
    </div>
  );
}

function ExportJobRow({ job, title, fileName }: { job: ExportJob; title: string; fileName: string }) {
  const t = useText();
  const format = useFormats();
  const fetching = useFetching();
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
    const content = await explained(container.read(exportsApiProvider).download(job), {
      offline: texts.serverNeeded,
      other: texts.listNotLoaded,
    });
    await container.read(deliverFileProvider)(await exportedFile(content, fileName));
  });
}
