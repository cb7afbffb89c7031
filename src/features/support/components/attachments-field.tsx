/*
 * Lets the user add files to a support message one at a time and remove them again. The list
 * belongs to the parent and is replaced through onChange; the only state here is why the last file
 * was refused. A picked file is checked for size and ending before it joins the list.
 */
import { mdiClose, mdiPaperclip } from '@mdi/js';
import { useState } from 'react';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { remove } from '#core/l10n/messages.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { pickFiles } from '#platform/pick-files.ts';
import { fileTypes, isAttachable, MOST_BYTES, MOST_FILES } from '../data/attachment-rules.ts';
import { attachmentLimits } from '../texts.ts';
import * as texts from './texts.ts';

interface AttachmentsFieldProps {
  value: readonly File[];
  /**
   * Gets a new array each time; the one in `value` is never changed.
   */
  onChange: (files: readonly File[]) => void;
  error: string | undefined;
}

/** The files for a message to support: `<AttachmentsField {...form.field('attachments')} />` */
export function AttachmentsField({ value: files, onChange, error }: AttachmentsFieldProps) {
  const t = useText();
  // Shown in place of the form's own error. It goes away when a file is accepted or removed, but
  // stays if the picker is closed without a choice.
  const [refused, setRefused] = useState<string>();

  async function attach() {
    const [file] = await pickFiles({ accept: fileTypes.join(',') });
    if (!file) return;
    // Either false or the message. A file of exactly MOST_BYTES, 5,242,880 bytes, still passes.
    const isTooLarge = file.size > MOST_BYTES && t(texts.tooLarge, { name: inOwnDirection(file.name) });
    // Checked again, because some systems let users choose any file.
    const isOther = !isAttachable(file.name) && t(texts.attach);
    // Size goes first, so a file that is both too large and of another type is reported as too
    // large.
    const problem = isTooLarge || isOther || undefined;
    setRefused(problem);
    if (!problem) onChange([...files, file]);
  }

  return (
    <FieldGroup
      label={t(texts.attach)}
      hideLabel
      error={refused ?? error}
      helper={t(attachmentLimits)}
      testId="support-attachments"
    >
      {files.map((file, index) => (
        <IntentButton
          // biome-ignore lint/suspicious/noArrayIndexKey: the same file may be there twice
          key={index}
          label={file.name}
          icon={mdiClose}
          intent="neutral"
          variant="subtle"
          size="m"
          tooltip={t(remove)}
          onPress={() => {
            setRefused(undefined);
            onChange(files.toSpliced(index, 1));
          }}
        />
      ))}
      {files.length < MOST_FILES && (
        <IntentButton
          label={t(texts.attach)}
          icon={mdiPaperclip}
          variant="outline"
          size="m"
          onPress={attach}
          testId="support-attach"
        />
      )}
    </FieldGroup>
  );
}
