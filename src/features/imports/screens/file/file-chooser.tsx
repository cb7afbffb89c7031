/*
 * Shows the button that picks a file and, where an encoding is known, a field to read the same
 * file in another one. The wizard does the work through pick and readAs; this component only
 * decides which file and encoding to show.
 */
import { mdiFileTableOutline } from '@mdi/js';
import { importEncodings } from '#core/codes/imports.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import * as texts from '../../texts.ts';
import type { ImportInUse } from '../use-import.ts';

/** Chooses the file. Another file or encoding begins a new import. */
export function FileChooser({ wizard }: { wizard: ImportInUse }) {
  const { job, busy, pick, readAs } = wizard;
  const t = useText();
  // Before there is a job, the name comes from the file still being sent; afterwards, from the
  // upload the wizard holds.
  const upload = job ? wizard.upload : wizard.sending;
  // An encoding set on the upload wins over the one the job reports. Without an upload or with
  // neither encoding, the field is not shown.
  const encoding = upload && (upload.encoding ?? job?.encoding);
  return (
    <Section>
      <Stack>
        <Row>
          <IntentButton
            label={upload ? inOwnDirection(upload.file.name) : t(texts.chooseFile)}
            icon={mdiFileTableOutline}
            variant={job ? 'outline' : 'filled'}
            loading={busy && !job}
            onPress={busy ? undefined : pick}
            testId="import-pick"
          />
        </Row>
        <Note>{t(texts.fileHint)}</Note>
        {encoding && (
          <SelectField
            label={t(texts.encoding)}
            helper={t(texts.encodingHint)}
            value={encoding}
            onChange={readAs}
            options={codeOptions(t, importEncodings, 'import-encoding')}
            disabled={busy}
            testId="import-encoding"
          />
        )}
      </Stack>
    </Section>
  );
}
