/*
 * Shows a section that describes imports and leads to the import wizard. The card itself changes
 * no data: its button only pushes the wizard's path onto the navigator, and the rest happens on
 * the screen behind that path.
 */
import { mdiUpload } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { aboutImports } from '#features/imports/index.ts';
import { importWizardPath } from '#features/settings/index.ts';
import * as texts from './texts.ts';

/** Opens the import of earlier data. */
export function ImportCard() {
  const t = useText();
  const navigator = useNavigator();
  return (
    <Section
      title={t(texts.importFile)}
      facts={<Note size="m">{t(aboutImports)}</Note>}
      testId="settings-import"
    >
      <Row>
        <IntentButton
          label={t(texts.openWizard)}
          icon={mdiUpload}
          onPress={() => navigator.push(importWizardPath)}
          testId="settings-import-open"
        />
      </Row>
    </Section>
  );
}
