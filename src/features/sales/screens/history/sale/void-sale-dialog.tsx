/*
 * Asks for a reason before a sale is voided, and tells how much money goes back. The entry
 * function waits for the figures first and then opens the dialog, which keeps the amount that it
 * showed. On saving, that amount travels with the reason into the voiding transaction, so the
 * write knows what the member decided on. A small part of the dialog adds a sentence when the sale
 * belongs to another branch.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { inOwnDirection, isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { reason } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { workplaceNameProvider } from '#core/shop/branch-names.ts';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { wrongReason } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { DialogMessage } from '#core/ui/modal/dialog-message.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { useMoneyBackText } from '#features/payments/index.ts';
import { saleMoneyBackProvider } from '../../../data/held-by-sale.ts';
import type { SaleSummary } from '../../../data/history/sale-summary.ts';
import { voidSameDaySetting } from '../../../data/sales-settings.ts';
import { voidSale } from '../../../data/void-sale.ts';
import * as texts from './texts.ts';

/**
 * Resolves with whatever showModal gives. The sale is only a summary, so the dialog reads the
 * money to give back by its id.
 */
export async function askToVoidSale(container: Container, sale: SaleSummary): Promise<unknown> {
  // Waits for the same provider that the dialog watches, together with what the cash drawer reads,
  // so that the dialog need not open without its amount.
  await untilRead(container, [saleMoneyBackProvider(sale.id), ...CashDrawer.reads()]);
  return showModal(container, <VoidSaleDialog sale={sale} />);
}

function VoidSaleDialog({ sale }: { sale: SaleSummary }) {
  const { id, number, hasUsedDevice } = sale;
  const t = useText();
  const container = useContainer();
  const close = useClose();
  // The warning about today needs the shop's setting, and is left out for a sale with a used
  // device even if the setting is on.
  const isForToday = useWatch(voidSameDaySetting) && !hasUsedDevice;
  // Stays as somebody read it, because they may have given the money back by now.
  const back = useSuggested(useWatch(saleMoneyBackProvider(id)).data);
  const tellBack = useMoneyBackText();
  // The form holds one value, the reason. A chip writes its translated text into the same field
  // that can be typed in, so a usual reason can be picked and then edited. Clearing the chip
  // passes undefined, which becomes an empty text.
  const form = useForm(
    { reason: '' },
    {
      of: `void-sale ${id}`,
      // Checks against the same limit that the text field has as its maxLength. Change both
      // together.
      check: (typed) => ({ reason: wrongReason(typed.reason, textLimits.briefReason) }),
      save(typed) {
        // The zone is read when saving, not when the dialog is drawn.
        const voiding = { id, reason: typed.reason, zone: container.read(shopZoneProvider) };
        // The assertion on back holds because canSave stays false while the amount is undefined.
        // What decidedOn hands over as seen goes into the transaction along with the id, reason
        // and zone.
        return decidedOn(container, back!, (seen) =>
          container.read(syncWriterProvider).transaction(voidSale, { ...voiding, seen }),
        );
      },
      failed: texts.saleNotVoided,
      // The message is shown through the container, so it does not depend on the dialog that has
      // just been closed.
      done() {
        close();
        showSnack(container, t(texts.saleVoided));
      },
    },
  );
  // The drawer is drawn only if cash goes back: with back.cash at 0 it is left out, though the
  // text about the money still appears.
  return (
    <FormDialog
      title={t(texts.voidQuestion, { number: isolate(number) })}
      form={form}
      saveLabel={t(texts.voidSale)}
      saveIntent="danger"
      canSave={back !== undefined}
      cancelLabel={t(texts.keepSale)}
      closesAtOnce
      testIds={{ save: 'void-confirm', cancel: 'void-cancel' }}
    >
      <DialogMessage>
        <p>{t(texts.voidExplained)}</p>
        {back && <strong data-testid="void-money-back">{tellBack(back)}</strong>}
        <SoldElsewhere sale={sale} />
      </DialogMessage>
      {isForToday && (
        <Note tone="warning" testId="void-same-day">
          {t(texts.onlyToday)}
        </Note>
      )}
      {back !== undefined && back.cash > 0 && <CashDrawer />}
      <ChipField
        label={t(reason)}
        hideLabel
        value={form.values.reason}
        onChange={(chosen = '') => form.field('reason').onChange(chosen)}
        options={texts.usualReasons.map((usual, index) => ({
          value: t(usual),
          label: t(usual),
          testId: `void-chip-${index}`,
        }))}
      />
      <TextField
        {...form.field('reason')}
        label={t(reason)}
        maxLength={textLimits.briefReason}
        required
        testId="void-reason"
      />
    </FormDialog>
  );
}

/** Names both branches if the sale was made in another one: its articles come back here. */
function SoldElsewhere({ sale: { branchId, branchName } }: { sale: SaleSummary }) {
  const t = useText();
  const here = useWatch(workplaceNameProvider).data;
  const isElsewhere = useWatch(shopContextProvider)?.branchId !== branchId;
  // Both names are needed for the sentence. While either is missing, nothing is shown, rather than
  // a sentence with a gap.
  if (!isElsewhere || !here || !branchName) return null;
  const names = { there: inOwnDirection(branchName), here: inOwnDirection(here) };
  return <p data-testid="void-elsewhere">{t(texts.comesBackHere, names)}</p>;
}
