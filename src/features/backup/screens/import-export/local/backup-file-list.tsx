/*
 * Lists the backup files found on this device and hands the content of a chosen one to the restore
 * function from the card above. The list knows nothing about restoring: a row reads its file into
 * a Blob through the device's folders, then passes it on. Whether that function is there decides
 * both the buttons in the rows and the note that explains their absence.
 */
import { type LocalBackupFile, localBackupFilesProvider } from '#core/backup/backup-files.ts';
import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { useFirst } from '#core/ui/list/use-portion.ts';
import { fileGone } from '../../../components/restore/texts.ts';
import { localFileSize } from '../../../data/file-size.ts';
import * as texts from './texts.ts';

interface BackupFileListProps {
  /** Undefined if backups cannot be restored now. */
  restore: ((file: Blob) => Promise<void>) | undefined;
}

/** The latest backups in this device's folders. */
export function BackupFileList({ restore }: BackupFileListProps) {
  const t = useText();
  // Without data the list is empty, so the note about no backups also appears until the files are
  // known.
  const files = useWatch(localBackupFilesProvider).data ?? [];
  // Limits what is drawn at first to eight files, and Rest below takes care of the others. Nothing
  // here sorts, so the order is the provider's.
  const latest = useFirst(8, files);
  return (
    <Section title={t(texts.backupsHere)}>
      {files.length === 0 && (
        <Note size="m" testId="auto-backup-empty">
          {t(texts.noBackups)}
        </Note>
      )}
      {latest.data.map((file) => (
        <BackupFileRow key={file.path} file={file} restore={restore} />
      ))}
      <Rest of={latest} />
      {files.length > 0 && !restore && (
        <Note testId="auto-backup-restore-blocked">{t(texts.restoreOnNewDevice)}</Note>
      )}
    </Section>
  );
}

/**
 * The path is the key of a row, because files in different folders can share a name. Name, time
 * and size are only for display.
 */
function BackupFileRow({ file, restore }: { file: LocalBackupFile } & BackupFileListProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const opening = useAction(async () => {
    // The file may have gone since it was listed, for instance with an unplugged drive. The catch
    // is attached to the read alone, so an error from the restore itself keeps its own
    // explanation.
    const content = await container
      .read(backupFoldersProvider)
      .read(file.path)
      .catch((error) => {
        // The cause goes into the error's message, while the user gets the text about the missing
        // file.
        throw new ExplainedError(`No backup to read: ${error}`, fileGone);
      });
    // The button that leads here exists only if restore does. The optional call covers the type,
    // which still allows undefined.
    await restore?.(content);
  });
  return (
    <SectionRow
      label={isolate(file.name)}
      detail={joinFacts([
        format.dateTime(file.modified),
        localFileSize(file.size),
        file.isAuto && t(texts.madeByItself),
      ])}
      end={
        restore && (
          <IntentButton
            label={t(texts.restore)}
            variant="outline"
            size="m"
            onPress={opening.run}
            testId={`backup-restore-${file.name}`}
          />
        )
      }
      testId={`backup-file-${file.name}`}
    />
  );
}
