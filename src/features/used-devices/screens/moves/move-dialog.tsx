/*
 * Asks a member to confirm a change of a device's status and then writes it. `askToMove` opens the
 * dialog, the texts and rules of the chosen move shape its fields, and the form checks what was
 * typed before it saves through the sync writer. Only a return to the seller can involve money, so
 * the refund, its method and the cash drawer appear for that move alone. The purchase price, which
 * may still be unknown, sets the upper limit of the refund.
 */
import type { PaymentMethod } from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, wrongAmount, wrongReason } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { manualPaymentMethods, paymentSettingsProvider } from '#features/payments/data/index.ts';
import { PaymentMethodField } from '#features/payments/index.ts';
import { moveDevice } from '../../data/stock/move-device.ts';
import { type StatusMoveName, statusMoves } from '../../data/stock/status-moves.ts';
import { type UsedDevice, usedDeviceProvider } from '../../data/stock/used-device.ts';
import { sellerStaysOut } from '../../texts.ts';
import * as texts from './texts.ts';

/** Asks for the details of a move, such as its reason, and carries it out. */
export async function askToMove(
  container: Container,
  device: UsedDevice,
  move: StatusMoveName,
): Promise<unknown> {
  // Only this move can show the cash drawer, so only this one waits for the drawer's data before
  // the dialog opens.
  if (move === 'returnToSeller') await untilRead(container, CashDrawer.reads());
  return showModal(container, <MoveDialog device={device} move={move} />, { size: 's' });
}

/**
 * What the form holds. All three fields are present for each move, even where the dialog does not
 * show the refund.
 */
interface Typed {
  readonly refund: TypedNumber;
  readonly method: PaymentMethod;
  readonly reason: string;
}

function MoveDialog({ device, move }: { device: UsedDevice; move: StatusMoveName }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const methods = manualPaymentMethods(useWatch(paymentSettingsProvider));
  const { id, reference } = device;
  // Followed live: the price may be hidden from the member who used this device before, and arrive only now.
  const most = (useWatch(usedDeviceProvider(id)).data ?? device).purchasePrice;
  const { needsReason } = statusMoves[move];
  // A price of 0 leaves nothing to give back, so the refund fields go away. An unknown price is
  // null, which is not 0, so the fields stay and the member enters the amount.
  const isRefunded = move === 'returnToSeller' && most !== 0;
  // With a known price the warning names the sum that is lost; without one it only says that the
  // device will not come back.
  const lossFor = (price: number | null) =>
    price === null ? t(texts.staysWrittenOff) : t(texts.priceStaysLost, { amount: format.money(price) });
  const words = texts.moveTexts[move];
  // Cash if the shop takes it, otherwise the first manual method. The last fallback keeps the
  // field filled even when the list is empty.
  const usualMethod = methods.includes('cash') ? 'cash' : (methods[0] ?? 'cash');

  // The refund starts at the full purchase price, or empty when the price is unknown. The move and
  // the device are both part of `of`, so forms for different moves or devices carry different
  // names.
  const form = useForm<Typed>(
    { refund: most ?? undefined, method: usualMethod, reason: '' },
    {
      of: `move-used-device ${move} ${id}`,
      // The refund is checked only while it is asked for; otherwise an error would sit on a field
      // that nobody sees. An optional reason may be left empty or blank, but once something is
      // typed it has to pass the same check as a required one.
      check: ({ refund, reason }): Problems<Typed> => ({
        refund: isRefunded ? (missing(refund) ?? wrongRefund(refund, most)) : undefined,
        reason: needsReason || reason.trim() ? wrongReason(reason) : undefined,
      }),
      save({ refund, method, reason }) {
        // For other moves the form still holds its starting refund, so it is replaced by
        // `undefined` here and no money goes along with the move.
        const returned = isRefunded ? { amount: numberIn(refund) ?? 0, method } : undefined;
        // The status is the one on the device the dialog was opened for, which is what the member
        // saw when deciding. It is passed on as `seen` together with the move.
        return decidedOn(container, { status: device.status }, (seen) =>
          container
            .read(syncWriterProvider)
            .transaction(moveDevice, { id, move, reason, refund: returned, seen }),
        );
      },
      failed: texts.notMoved,
      done: useClose(),
    },
  );

  // `needsReason` drives both the required mark on the reason and the red save button. The cash
  // drawer follows the chosen method, so it disappears as soon as another method is picked.
  return (
    <FormDialog
      title={t(words.title, { reference: isolate(reference) })}
      form={form}
      saveLabel={t(words.label)}
      saveIntent={needsReason ? 'danger' : 'primary'}
      testIds={{ save: 'used-device-action-confirm', cancel: 'used-device-action-cancel' }}
    >
      <p>{t(words.explanation)}</p>
      {move === 'returnToSeller' && <Note>{t(texts.mustBeBoughtAgain)}</Note>}
      {move === 'writeOff' && <Note tone="warning">{lossFor(most)}</Note>}
      {isRefunded && (
        <>
          <AmountField
            {...form.field('refund')}
            label={t(texts.refundedAmount)}
            helper={
              most === null ? t(texts.priceNotHere) : t(texts.refundRange, { most: format.money(most) })
            }
            required
            testId="used-device-refund-amount"
          />
          <PaymentMethodField {...form.field('method')} label={t(texts.refundMethod)} methods={methods} />
          {form.values.method === 'cash' && <CashDrawer />}
        </>
      )}
      <TextField
        {...form.field('reason')}
        label={t(words.reason)}
        helper={t(sellerStaysOut)}
        required={needsReason}
        maxLength={textLimits.reason}
        testId="used-device-reason"
      />
    </FormDialog>
  );
}

/**
 * The general check of the amount comes first, and only an amount that passes it can be reported
 * as too high. With a price of 2,000,000 a refund of 0 or 2,000,000 is accepted and 2,000,001 is
 * not. When the price is unknown there is no upper limit.
 */
function wrongRefund(refund: TypedNumber, most: number | null) {
  const isTooMuch = typeof refund === 'number' && most !== null && refund > most;
  return (
    wrongAmount(refund, { mayBeZero: true }) ??
    (isTooMuch ? { text: texts.refundRange, amounts: { most } } : undefined)
  );
}
