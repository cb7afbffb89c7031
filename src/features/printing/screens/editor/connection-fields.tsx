/*
 * Draws the part of the printer form that says what the printer is for and how it is reached. All
 * values live in the form that is passed in, which the paper fields share. The choices in one
 * field depend on others, so a new use or connection goes through withUse or withConnection, which
 * give the form its changes. A search opens a dialog and copies the chosen printer's address, and
 * sometimes its name, into the form.
 */
import { mdiMagnify } from '@mdi/js';
import { printerConnections, printerLanguages, printerRoles } from '#core/codes/printing.ts';
import type { Codes } from '#core/data/codes.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Row } from '#core/ui/layout/stack.tsx';
import * as texts from '../../texts.ts';
import { findPrinter, searchLabels } from './find-printer-dialog.tsx';
import { connectionsFor, languagesFor, type PrinterForm, withConnection, withUse } from './printer-form.ts';

const nameLabel = words.name;
const usedFor = text('Utilisation', 'Used for', 'الاستخدام');
const connectionLabel = text('Connexion', 'Connection', 'الاتصال');
const addressLabel = text('Adresse', 'Address', 'العنوان');
const addressHint = text(
  'Ex. 192.168.1.50 ou 192.168.1.50:9100',
  'e.g. 192.168.1.50 or 192.168.1.50:9100',
  'مثال: 192.168.1.50 أو 192.168.1.50:9100',
);
const languageLabel = text('Langage', 'Printer language', 'لغة الطابعة');

interface ConnectionFieldsProps {
  form: FormOf<PrinterForm>;
  /** The connections that this device supports. */
  offered: readonly string[];
}

/** The printer's name, use and connection. */
export function ConnectionFields({ form, offered }: ConnectionFieldsProps) {
  const t = useText();
  const container = useContainer();
  const { values } = form;
  const { role, connection } = values;
  // The system dialog needs no address, language or search, so those fields are hidden for it.
  // Because this is a constant, testing it also narrows the type of connection, which the search
  // and its label rely on.
  const isReached = connection !== 'systemDialog';

  // The codes are passed separately from their table, so that a field can offer a subset. The role
  // field passes the whole list, while the connection and language fields pass only what suits the
  // current values.
  function options<Code extends string>({ labels }: Codes<Code, unknown>, codes: readonly Code[]) {
    return codes.map((value) => ({ value, label: t(labels[value]), testId: `option-${value}` }));
  }

  async function search(): Promise<void> {
    if (!isReached) return;
    const found = await findPrinter(container, connection);
    // A name that the user has typed is kept. A blank one, even if it contains spaces, is
    // replaced: with "  " in the field, choosing a printer called "MTP-II" fills in that name. The
    // address is replaced in both cases.
    if (found) form.change({ address: found.address, name: values.name.trim() ? values.name : found.name });
  }

  // If this device does not offer the current connection, the field explains so and the search
  // button is left out, but the address and language can still be edited. The button is also left
  // out for usb, and the address example is shown only for network.
  return (
    <FormSection>
      <TextField {...form.field('name')} label={t(nameLabel)} required testId="printer-name" />
      <SelectField
        {...form.field('role')}
        label={t(usedFor)}
        options={options(printerRoles, printerRoles.all)}
        onChange={(next) => form.change(withUse(values, next, offered))}
        testId="printer-role"
      />
      <SelectField
        {...form.field('connection')}
        label={t(connectionLabel)}
        options={options(printerConnections, connectionsFor(role, offered, connection))}
        onChange={(next) => form.change(withConnection(values, next))}
        helper={isReached && !offered.includes(connection) ? t(texts.connectionUnsupported) : undefined}
        testId="printer-connection"
      />
      {isReached && (
        <>
          <CodeField
            {...form.field('address')}
            label={t(addressLabel)}
            helper={connection === 'network' ? t(addressHint) : undefined}
            required
            testId="printer-address"
          />
          {connection !== 'usb' && offered.includes(connection) && (
            <Row>
              <IntentButton
                label={t(searchLabels[connection])}
                icon={mdiMagnify}
                variant="outline"
                onPress={search}
                testId="printer-search"
              />
            </Row>
          )}
          <SelectField
            {...form.field('language')}
            label={t(languageLabel)}
            options={options(printerLanguages, languagesFor(role))}
            testId="printer-language"
          />
        </>
      )}
    </FormSection>
  );
}
