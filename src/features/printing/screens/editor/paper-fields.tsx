/*
 * Draws the paper and printing options that suit the printer's use and language, and a button for
 * a test page. The values belong to the same form as the connection fields, so a change of use or
 * language there changes at once what is drawn here. The test page is made from the values in the
 * form, so options can be tried before they are saved.
 */
import { mdiPrinterOutline } from '@mdi/js';
import { printModes } from '#core/codes/printing.ts';
import { newId } from '#core/data/new-id.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { add, remove } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Stepper } from '#core/ui/fields/stepper.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Row } from '#core/ui/layout/stack.tsx';
import { type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';
import type { PrinterProfile } from '#printing/printers/printer-profile.ts';
import { sendTestPage } from '../../data/send-test-page.ts';
import * as texts from '../../texts.ts';
import { type PrinterForm, printerOf } from './printer-form.ts';

const paperWidth = text('Largeur du papier', 'Paper width', 'عرض الورق');
const labelSize = text("Format d'étiquette", 'Label size', 'مقاس الملصق');
const resolution = text('Résolution', 'Resolution', 'الدقة');
const tryTheOther = text(
  "Si les codes imprimés ne se lisent pas, choisissez l'autre.",
  'If printed codes cannot be scanned, choose the other one.',
  'إذا تعذّرت قراءة الرموز المطبوعة، فاختر الدقة الأخرى.',
);
const printMode = text("Mode d'impression", 'Print mode', 'وضع الطباعة');
const cutsPaper = text('Coupe automatique du papier', 'Automatic paper cut', 'قصّ الورق تلقائيًا');
const opensDrawer = text(
  'Ouvrir le tiroir-caisse après un reçu de paiement',
  'Open the cash drawer after a payment receipt',
  'فتح درج النقود بعد وصل الدفع',
);
const copiesLabel = text('Exemplaires', 'Copies', 'عدد النسخ');

/**
 * Keeps the order of the keys in paperSizes, which is the order the user sees. The cast is needed
 * because Object.keys returns plain strings. The custom size is left out, so only named label
 * sizes can be chosen.
 */
const labelSizes = (Object.keys(paperSizes) as DocumentSize[]).filter(
  (size) => paperSizes[size].layout === 'label' && size !== 'custom',
);

interface PaperFieldsProps {
  form: FormOf<PrinterForm>;
  /** The saved printer. Undefined for a new one. */
  printer: PrinterProfile | undefined;
}

/** The printer's paper and options, and a button to print a test page. */
export function PaperFields({ form, printer }: PaperFieldsProps) {
  const t = useText();
  const container = useContainer();
  // These two values decide what is drawn. A receipt printer gets the paper width and, with
  // escpos, also the mode, cutter, drawer and copies. A label printer gets the label size and,
  // unless its language is brotherRaster, the resolution. Hiding a field here does not clear its
  // value in the form.
  const { role, language } = form.values;
  const test = useAction(() => {
    // The promise is returned so that the action stays busy, and the button shows it, until the
    // page has been sent. printerOf builds a full profile from the current values with a new id
    // for each press, and nothing is saved here.
    return sendTestPage(container, printerOf(form.values, printer, newId()), { isDraft: true });
  });
  // The test button first asks the form whether it passes its checks, and sends nothing if it does
  // not. Widths and resolutions are numbers in the form, and only their labels carry a unit, as in
  // 80 and "80 mm".
  return (
    <FormSection>
      {role === 'receipt' && (
        <FieldGroup label={t(paperWidth)}>
          <SegmentedChoice
            {...form.field('paperWidthMm')}
            label={t(paperWidth)}
            options={[58, 80].map((value) => ({ value, label: isolate(`${value} mm`) }))}
            testId="printer-paper-width"
          />
        </FieldGroup>
      )}
      {role === 'label' && (
        <SelectField
          {...form.field('labelSize')}
          label={t(labelSize)}
          options={labelSizes.map((value) => ({ value, label: sizeLabel(value) }))}
          testId="printer-label-size"
        />
      )}
      {role === 'label' && language !== 'brotherRaster' && (
        <FieldGroup label={t(resolution)} helper={t(tryTheOther)}>
          <SegmentedChoice
            {...form.field('dpi')}
            label={t(resolution)}
            options={[203, 300].map((value) => ({ value, label: isolate(`${value} dpi`) }))}
            testId="printer-dpi"
          />
        </FieldGroup>
      )}
      {role === 'receipt' && language === 'escpos' && (
        <>
          <SelectField
            {...form.field('mode')}
            label={t(printMode)}
            options={codeOptions(t, printModes)}
            testId="printer-mode"
          />
          <Switch {...form.box('hasCutter')} label={t(cutsPaper)} testId="printer-cutter" />
          <Switch {...form.box('openCashDrawer')} label={t(opensDrawer)} testId="printer-drawer" />
          <Copies copies={form.values.copies} onChange={(copies) => form.change({ copies })} />
        </>
      )}
      <Switch {...form.box('isDefault')} label={t(texts.defaultPrinter)} testId="printer-default" />
      <Row>
        <IntentButton
          label={t(texts.testPage)}
          icon={mdiPrinterOutline}
          intent="print"
          variant="outline"
          size="m"
          loading={test.busy}
          onPress={() => form.passes() && test.run()}
          testId="printer-test"
        />
      </Row>
    </FormSection>
  );
}

/**
 * Keeps the steps between 1 and 5 copies by giving a button no action at its limit. The count
 * itself belongs to the form, so this only reports the next value.
 */
function Copies({ copies, onChange }: { copies: number; onChange: (copies: number) => void }) {
  const t = useText();
  // At 2 copies the button reports 1. At 1 the object is empty, so the spread below adds no
  // onPress.
  const less = copies > 1 ? { onPress: () => onChange(copies - 1) } : {};
  // At 4 copies the button reports 5, and at 5 it has no onPress.
  const more = copies < 5 ? { onPress: () => onChange(copies + 1) } : {};
  return (
    <FieldGroup label={t(copiesLabel)}>
      <Stepper
        less={{ label: t(remove), ...less, testId: 'printer-copies-less' }}
        more={{ label: t(add), ...more, testId: 'printer-copies-more' }}
      >
        <output data-testid="printer-copies">{copies}</output>
      </Stepper>
    </FieldGroup>
  );
}

/** `50 × 25 mm` */
function sizeLabel(size: DocumentSize): string {
  const { width, height } = paperSizes[size];
  // Without isolation, right-to-left text could show the two numbers in reverse order, so that 50
  // × 25 would read as 25 × 50.
  return isolate(`${width} × ${height} mm`);
}
