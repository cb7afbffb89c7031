/*
 * Shows the file chooser and, once the type of import is known, buttons to download a template for
 * that type. There is one button per language, and a switch above them picks the format. A press
 * asks the import API for the file and then hands it to the device.
 */
import { mdiDownload } from '@mdi/js';
import { useState } from 'react';
import type { ImportType } from '#core/codes/imports.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { languageNames } from '#core/l10n/messages.ts';
import type { Language } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { importApiProvider } from '../../data/import-api.ts';
import * as texts from '../../texts.ts';
import type { ImportInUse } from '../use-import.ts';
import { FileChooser } from './file-chooser.tsx';

/**
 * The order here is the order of the buttons. The const assertion keeps the literal types, so each
 * entry can be used as a key of languageNames and passed on as a Language.
 */
const languages = ['fr', 'ar', 'en'] as const;

/** Chooses a file, or downloads an empty template. */
export function FileStep({ wizard }: { wizard: ImportInUse }) {
  return (
    <>
      <FileChooser wizard={wizard} />
      {wizard.type && <Templates type={wizard.type} />}
    </>
  );
}

function Templates({ type }: { type: ImportType }) {
  const t = useText();
  const container = useContainer();
  // Belongs to this component alone, so the switch is back at the spreadsheet format whenever the
  // templates are mounted anew.
  const [isCsv, setCsv] = useState(false);
  // The two steps run in order: if fetching the template fails, nothing is delivered. The format
  // is the one set at the time of the press.
  const download = useAction(async (language: Language) => {
    const file = await container.read(importApiProvider).template(type, language, isCsv ? 'csv' : 'xlsx');
    await container.read(deliverFileProvider)(file);
  });
  return (
    <Section title={t(texts.downloadTemplate)}>
      <Stack>
        <Switch label={t(texts.asCsv)} checked={isCsv} onChange={setCsv} testId="import-template-csv" />
        <Row>
          {languages.map((language) => (
            <IntentButton
              key={language}
              label={t(languageNames[language])}
              icon={mdiDownload}
              intent="neutral"
              variant="outline"
              onPress={() => download.run(language)}
              testId={`import-template-${language}`}
            />
          ))}
        </Row>
      </Stack>
    </Section>
  );
}
