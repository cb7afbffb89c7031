/*
 * Presents a refused photo or document and lets the user save a copy, queue it again or delete it.
 * Everything turns on whether the file is still on this device: if so, the card warns that this is
 * the only place and offers all three ways, and if not, only deletion remains. Decisions works
 * through the file store, the upload queue and the transfers, which it reads from the container
 * when a button is pressed.
 */
import { mdiAlertCircleOutline, mdiFileOutline } from '@mdi/js';
import { attachments } from '#core/db/tables/attachments.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { extensionOf } from '#core/files/attachment-api.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { filesContextProvider } from '#core/files/files-context.ts';
import { Photo } from '#core/files/pictures/photo.tsx';
import { Thumbnail } from '#core/files/pictures/thumbnail.tsx';
import { transfersProvider } from '#core/files/transfers.ts';
import { deleteRefusedFile, queueFileAgain } from '#core/files/uploads/refused-files.ts';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { RefusedFile } from '../../data/refused-files.ts';
import { recordNames } from '../../texts.ts';
import { IssueCard } from './issue-card.tsx';
import * as texts from './texts.ts';

/** A photo or document that the server refuses for good, with the reason and ways not to lose it. */
export function RefusedFileCard({ file }: { file: RefusedFile }) {
  const t = useText();
  const format = useFormats();
  const { errorCode, reference, createdAt } = file;
  // The code 'file_missing' means that there are no bytes left to save or send.
  const isHere = errorCode !== 'file_missing';
  // Relies on recordNames having an entry for the attachments table.
  const name = t(recordNames[attachments.name]!);
  return (
    <IssueCard
      icon={mdiAlertCircleOutline}
      title={[name, reference].filter(Boolean).join(' ')}
      badge={t(texts.badges.rejected)}
      about={
        <Thumbnail size={72} icon={mdiFileOutline}>
          {file.mime.startsWith('image/') && <Photo id={file.id} variant="thumb" label={name} />}
        </Thumbnail>
      }
      actions={<Decisions file={file} isHere={isHere} />}
    >
      <p>{t(texts.fileRefusals[errorCode ?? ''] ?? texts.fileRefused)}</p>
      {isHere && <p>{t(texts.fileIsOnlyHere)}</p>}
      <p>{format.dateTime(createdAt)}</p>
    </IssueCard>
  );
}

/**
 * Each button has its own action, and saving and retrying show their own progress.
 */
function Decisions({ file, isHere }: { file: RefusedFile; isHere: boolean }) {
  const t = useText();
  const container = useContainer();
  const { id, mime, reference } = file;
  const save = useAction(async () => {
    // Asks for the full size, not the thumbnail that the card shows.
    const bytes = await container.read(attachmentStoreProvider).bytesFor(id, 'full');
    // Named after the reference, or after the id if there is none, with an extension that follows
    // from the type.
    const name = `${reference ?? id}.${extensionOf(mime)}`;
    // Without bytes nothing is delivered.
    if (bytes) await container.read(deliverFileProvider)(new File([bytes], name, { type: mime }));
  });
  const retry = useAction(async () => {
    // Queued before the transfers are started, so that this run can already find the file.
    await queueFileAgain(container.read(filesContextProvider), id);
    await container.read(transfersProvider)();
  });
  const discard = useAction(async () => {
    const question = {
      title: t(texts.deleteFileQuestion),
      message: t(texts.fileWillBeLost),
      confirmLabel: t(deleteLabel),
    };
    // Deleting the only copy cannot be undone, so it needs a confirmation, and declining leaves
    // everything as it was. A file that is already missing is removed without asking, since
    // nothing more can be lost.
    if (isHere && !(await confirmDanger(container, question))) return;
    await deleteRefusedFile(container.read(filesContextProvider), id);
  });
  const usual = { variant: 'outline', size: 'm' } as const;
  return (
    <>
      {isHere && (
        <>
          <IntentButton label={t(texts.saveCopy)} loading={save.busy} onPress={save.run} {...usual} />
          <IntentButton label={t(texts.actions.retry)} loading={retry.busy} onPress={retry.run} {...usual} />
        </>
      )}
      <IntentButton label={t(deleteLabel)} intent="danger" onPress={discard.run} {...usual} />
    </>
  );
}
