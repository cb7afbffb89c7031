/*
 * Shows the choices for one print job and passes each change straight to the job, which owns the
 * values. Nothing is stored here, so the preview and the print use what the fields show. Which
 * fields appear depends on the job: sizes only if there are several, the price option only for
 * some types, and the printer field only if there are printers. If the paper needs a receipt or
 * label printer and none is there, a banner says so and can lead to the settings.
 */
import { documentTypes, type PrinterRole } from '#core/codes/printing.ts';
import { useText } from '#core/l10n/language.ts';
import { languageLabel, languageNames } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { namedOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import { paperSizes } from '#documents/paper-sizes.ts';
import type { DocumentLanguage } from '#documents/print-settings.ts';
import { printersPath } from '#features/settings/index.ts';
import { roleFor } from '#printing/printers/printer-profile.ts';
import { missingPrinters } from '../missing-printers.ts';
import { sizeLabel } from './size-label.ts';
import * as texts from './texts.ts';
import type { PrintJob } from './use-print-job.ts';

/**
 * `fr_ar` is a document language but not one of a single name, so its label is added here. The
 * type demands a label for every document language.
 */
const languages: Readonly<Record<DocumentLanguage, Text>> = { ...languageNames, fr_ar: texts.bilingual };
const usualLanguages: readonly DocumentLanguage[] = ['fr', 'ar', 'fr_ar'];

/**
 * The types for which the detail of the parts can be hidden. Others do not get the checkbox.
 */
const withPrices: readonly string[] = ['quote', 'invoice', 'delivery_note'];

/** The options of all documents: size, printer, copies and language. */
export function PrintOptions({ job, mostCopies = 5 }: { job: PrintJob; mostCopies?: number | undefined }) {
  const t = useText();
  const { settings, usualLanguage } = job;
  // The usual language of the job must be among the chips, or it could not be picked again after a
  // change. If it is one of the three, three chips are shown, otherwise it is added as a fourth.
  const offered = usualLanguages.includes(usualLanguage)
    ? usualLanguages
    : [...usualLanguages, usualLanguage];
  // The copies shown are held between 1 and `mostCopies`, since the field only has options in that
  // range: with 5 as the most, 8 shows as 5 and 0 as 1. The chip fields ignore an empty value, so
  // the job keeps its size and language if a chip is cleared.
  return (
    <Stack gap={4}>
      {job.sizes.length > 1 && (
        <ChipField
          label={t(texts.size)}
          value={job.size}
          onChange={(size) => size && job.chooseSize(size)}
          options={job.sizes.map((value) => ({
            value,
            label: sizeLabel(t, value, settings),
            testId: `print-size-${value}`,
          }))}
        />
      )}
      <PrinterChoice job={job} />
      {withPrices.includes(job.type) && (
        <Checkbox
          label={t(texts.hideDetail)}
          checked={settings.hidePartsDetail}
          onChange={job.setHidesDetail}
          testId="print-hide-detail"
        />
      )}
      <SelectField
        label={t(texts.copies)}
        value={Math.min(Math.max(job.copies, 1), mostCopies)}
        onChange={job.setCopies}
        options={Array.from({ length: mostCopies }, (_, index) => ({
          value: index + 1,
          label: String(index + 1),
        }))}
        testId="print-copies"
      />
      <ChipField
        label={t(languageLabel)}
        value={job.language}
        onChange={(language) => language && job.setLanguage(language)}
        options={offered.map((value) => ({
          value,
          label: t(languages[value]),
          testId: `print-language-${value}`,
        }))}
      />
    </Stack>
  );
}

/** The printers with this paper, and the system's dialog, which is always available. */
function PrinterChoice({ job }: { job: PrintJob }) {
  const t = useText();
  const { printer, printers, type } = job;
  // The use follows from the layout of the chosen paper, so another size can bring the banner up
  // or take it away.
  const role = roleFor(paperSizes[job.size].layout);
  // A printer can only be remembered for documents with their own sizes.
  const canBeKept = printer && printers.length > 1 && documentKinds[type].sizes.length > 0;
  // The banner is skipped for `a4`, which the system's dialog can print without a printer of its
  // own. The empty value stands for that dialog: no printer is found for it, so `choosePrinter`
  // gets undefined. The checkbox needs a chosen printer and at least one other, because with a
  // single printer there is nothing to remember.
  return (
    <>
      {role !== 'a4' && !printers.some((one) => one.role === role) && <NoPrinter role={role} />}
      {printers.length > 0 && (
        <SelectField
          label={t(texts.printer)}
          value={printer?.id ?? ''}
          onChange={(id) => job.choosePrinter(printers.find((one) => one.id === id))}
          options={[...namedOptions(printers), { value: '', label: t(texts.systemDialog) }]}
          testId="print-printer"
        />
      )}
      {canBeKept && (
        <Checkbox
          label={t(texts.alwaysUse, { document: t(documentTypes.labels[type]) })}
          checked={job.alwaysUse}
          onChange={job.setAlwaysUse}
          testId="print-printer-always"
        />
      )}
    </>
  );
}

function NoPrinter({ role }: { role: PrinterRole }) {
  const t = useText();
  const navigator = useNavigator();
  // Closes the dialog around this banner, so it must be rendered inside a modal whose result may
  // be `'setUp'`.
  const close = useClose<'setUp'>();
  // Decides both the button and the wording: without the permission there is no button, and the
  // message adds who can help.
  const maySetUp = useWatch(mayOpenProvider)(printersPath);
  function setUp() {
    // The result tells a caller that opens several dialogs in a row to stop, as the user is now on
    // another page.
    close('setUp');
    // Replaces the current page: the settings cannot open on top of a page that covers the navigation.
    navigator.go(printersPath);
  }
  return (
    <Banner
      message={missingPrinters(t, [role], maySetUp)}
      {...(maySetUp && { action: { label: t(texts.setUp), onPress: setUp, testId: 'print-set-up' } })}
      testId="print-no-printer"
    />
  );
}
