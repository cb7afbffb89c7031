/*
 * Lets a member send parts back to a supplier and reports the result in a short message. The
 * dialog draws the fields and an estimate at cost from the form's values, and the form hook checks
 * them, sends them to the parts API and closes the modal. Unlike a stock-in, which goes through
 * the sync writer, a return is sent directly, so saving is switched off while offline. A shop
 * without suppliers is pointed to the import instead.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { sumOf } from '#core/data/group-by.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { supplierReturnRecorded } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { supplier } from '#core/l10n/words.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { namedOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { importWizardPath } from '#features/settings/index.ts';
import { PartFinder } from '../../components/picker/part-finder.tsx';
import { partApiProvider } from '../../data/catalogue/part-api.ts';
import { partSuppliersProvider } from '../../data/catalogue/part-options.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { costMethodSetting } from '../../data/stock/unit-cost.ts';
import { returnNeedsConnection } from '../../texts.ts';
import { ReturnLineRow } from './return-line-row.tsx';
import * as texts from './texts.ts';
import { checkReturn, emptyReturn, type TypedReturn, valueAtCost, withReturned } from './typed-return.ts';

/**
 * Records a return of parts to their supplier. Resolves to true if it was recorded. Offer it to members with the
 * rights `parts.manage` and `stock.adjust`.
 *
 *     await askForSupplierReturn(container, part);
 */
export function askForSupplierReturn(container: Container, first?: PartSummary): Promise<true | undefined> {
  return showModal<true>(container, <SupplierReturnDialog first={first} />, { fullScreenOnPhone: true });
}

/**
 * Keeps the form usable while offline: a banner explains why saving is off, and what was typed
 * stays in place until the connection is back.
 */
function SupplierReturnDialog({ first }: { first: PartSummary | undefined }) {
  const t = useText();
  const format = useFormats();
  const isOnline = useWatch(isOnlineProvider);
  // Stays undefined until the list has been read. The notice about missing suppliers tests this
  // value rather than the fallback below, or it would flash up during loading.
  const known = useWatch(partSuppliersProvider).data;
  const suppliers = known ?? [];
  // The suppliers go into the form as well, where they serve the check and the name in the final
  // message.
  const form = useReturnForm(first, suppliers);
  // The chosen id may not be in the list, for example before it has loaded. The select then shows
  // no choice, while the form's own value is left as it was.
  const { lines, supplierId } = form.values;
  // Anything but a clear false counts as data still arriving, so an unknown state is treated with
  // the same caution. If no value can be given, the estimate is left out.
  const value = valueAtCost(lines, useWatch(costMethodSetting), useWatch(isArrivingProvider) !== false);
  return (
    <FormDialog
      title={t(texts.returnToSupplier)}
      form={form}
      savesOnEnter={false}
      saveLabel={t(texts.confirmReturn)}
      canSave={isOnline}
      testIds={{
        save: 'supplier-return-submit',
        cancel: 'supplier-return-cancel',
        message: 'supplier-return-error',
      }}
    >
      {!isOnline && (
        <Banner tone="warning" message={t(returnNeedsConnection)} testId="supplier-return-offline" />
      )}
      {known?.length === 0 && <NoSuppliers />}
      <SelectField
        {...form.field('supplierId')}
        value={suppliers.some(({ id }) => id === supplierId) ? supplierId : null}
        label={t(supplier)}
        options={[{ value: null, label: '—' }, ...namedOptions(suppliers)]}
        required
        testId="supplier-return-supplier"
      />
      <TextField
        {...form.field('reference')}
        label={t(texts.reference)}
        helper={t(texts.referenceHint)}
        maxLength={textLimits.supplierReturn.reference}
        required
        keepsCodes
        testId="supplier-return-reference"
      />
      <PartFinder
        onPick={(part) => form.changeLines('lines', (latest) => withReturned(latest, part))}
        untracked={texts.notTracked}
        chosen={lines.map(({ part }) => part.id)}
        error={form.error('lines')}
        testIds={{
          search: 'supplier-return-search',
          match: 'supplier-return-match',
          noMatch: 'supplier-return-no-match',
          notice: 'supplier-return-notice',
        }}
      />
      {lines.length > 0 && (
        <div>
          {form.lines('lines').map((line) => (
            <ReturnLineRow key={line.key} line={line} />
          ))}
        </div>
      )}
      <TextField
        {...form.field('note')}
        label={t(texts.note)}
        lines={2}
        maxLength={textLimits.supplierReturn.note}
        testId="supplier-return-note"
      />
      {value !== undefined && (
        <Note testId="supplier-return-estimate">{t(texts.valueAtCost, { amount: format.money(value) })}</Note>
      )}
    </FormDialog>
  );
}

/** Suppliers come with a file. A new shop has none, and could not go on here. */
function NoSuppliers() {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  const mayOpen = useWatch(mayOpenProvider);
  // Needs the right to import as well as access to the wizard's page. Otherwise the banner appears
  // without its button.
  const mayImport = useWatch(currentPermissionsProvider).has('data.import') && mayOpen(importWizardPath);
  const importThem = {
    label: t(texts.importSuppliers),
    // Closes the dialog first, so that it does not stay open over the wizard. As close gets no
    // value here, the opener is not told that a return was recorded.
    onPress() {
      close();
      void container.read(navigatorProvider).push(importWizardPath);
    },
  };
  // Spreading false adds no property, so the banner gets an action only if the import is allowed.
  return (
    <Banner
      tone="info"
      message={t(texts.noSuppliers)}
      {...(mayImport && { action: importThem })}
      testId="supplier-return-no-suppliers"
    />
  );
}

/**
 * Sets up the return form: its first values, its check, the request and what follows it. It must
 * be called inside the dialog, because it takes the modal's close function.
 */
function useReturnForm(
  first: PartSummary | undefined,
  suppliers: readonly { readonly id: string; readonly name: string }[],
) {
  const t = useText();
  const container = useContainer();
  const close = useClose<true>();
  // The second type argument is what save hands to done: the supplier's name and the number of
  // pieces, both settled before the dialog closes.
  return useForm<TypedReturn, { supplier: string; count: number }>(emptyReturn(first), {
    of: `supplier-return ${first?.id}`,
    // The check gets the ids of the suppliers known at this render, so it can compare the chosen
    // one with the list.
    check: (typed) =>
      checkReturn(
        typed,
        suppliers.map(({ id }) => id),
      ),
    // The id supplied by the form goes along with the request, next to the branch, which is
    // undefined if no shop context is set.
    async save({ supplierId, lines, ...typed }, { id }) {
      // The request needs just the id and the number for each part. Number would turn an empty
      // quantity into NaN, so this relies on the check refusing such lines.
      const returned = lines.map(({ part, qty }) => ({ partId: part.id, qty: Number(qty) }));
      const branchId = container.read(shopContextProvider)?.branchId;
      const name = await container
        .read(partApiProvider)
        .returnToSupplier({ ...typed, supplierId: supplierId ?? '', lines: returned }, { id, branchId });
      // Prefers the name that the API returns, then the one in the loaded list. The last fallback
      // keeps the message from failing when neither is there.
      const supplier = name ?? suppliers.find((known) => known.id === supplierId)?.name ?? '';
      // Counts pieces, not lines: 2 of one part and 3 of another give 5.
      return { supplier, count: sumOf(returned, ({ qty }) => qty) };
    },
    failed: texts.notRecorded,
    // The message is shown through the container rather than inside the dialog, which closes right
    // after. Passing true is what makes askForSupplierReturn resolve to true.
    done({ supplier, count }) {
      showSnack(container, t(supplierReturnRecorded, { count, supplier }), {
        testId: 'supplier-return-done',
      });
      close(true);
    },
  });
}
