/*
 * Lets staff enter new prices for the devices in a repair's current cycle and saves them as an
 * offer with a reason and a note. The opener loads the repair and shows the dialog, whose form
 * starts from the current prices. The totals are recomputed from the form's values on each render.
 * Once checkRequote finds no problem, only the prices that differ are written, through
 * tellingNews, which may then offer a message to the customer. A save closes the dialog with true;
 * a repair that can't be loaded, or another ending, makes the opener return false.
 */
import { mdiAccountConvertOutline } from '@mdi/js';
import { useId } from 'react';
import { type QuoteReason, quoteReasons } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { devicePrice } from '#core/money/device-price.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { DeviceTitle } from '../../../components/device-title.tsx';
import { billedCaseProvider } from '../../../data/bill/case-content.ts';
import { type CaseSummary, caseDisplayReference } from '../../../data/case-summary.ts';
import {
  type CaseDetail,
  caseDetailProvider,
  devicesOfCurrentCycle,
} from '../../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { decidedDevices } from '../../../data/workflow/change-decision.ts';
import { requoteCase } from '../../../data/workflow/requote.ts';
import { changesMind } from '../../../texts.ts';
import { customerPays } from '../../diagnosis/customer-pays.ts';
import { openContact } from '../contact/open-contact.tsx';
import { tellingNews } from '../telling-news.ts';
import * as texts from './texts.ts';

/** Offers new prices for the devices of a repair. Resolves to true if they were saved. */
export async function openRequote(container: Container, { id }: Pick<CaseSummary, 'id'>): Promise<boolean> {
  const detail = await container.load(caseDetailProvider(id));
  if (!detail) return false;
  const dialog = <RequoteDialog opened={detail} />;
  return (await showModal<boolean>(container, dialog, { fullScreenOnPhone: true })) === true;
}

interface Requote {
  readonly prices: readonly NewPrice[];
  readonly reason: QuoteReason;
  readonly note: string;
}

interface NewPrice {
  /** The device's id. */
  readonly id: string;
  /** Undefined if the device has no price, such as one that was given up. It may stay without one. */
  readonly before: number | undefined;
  /**
   * Starts equal to before, so that a price nobody touched can be told from a changed one.
   */
  readonly amount: TypedNumber;
}

/**
 * The form starts with 'hidden_fault', so that reason has to stay among these options.
 */
const reasons = quoteReasons.all.filter((reason) => reason !== 'initial');

function RequoteDialog({ opened }: { opened: CaseDetail }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const close = useClose<boolean>();
  // Follows later changes to the repair. Until the watch has data, the detail loaded by the opener
  // fills in, so the first render already has devices to show.
  const detail = useWatch(caseDetailProvider(opened.summary.id)).data ?? opened;
  const all = devicesOfCurrentCycle(detail);
  const repairable = all.filter(({ decision }) => decision !== 'not_repairable');
  // If every device was given up, a new price means that one can be repaired after all: offer all of them.
  const devices = repairable.length > 0 ? repairable : all;
  // The form's lines are paired with devices by index when they are drawn, so both must keep the
  // same order.
  const form = useForm<Requote>(
    { prices: devices.map(priceOf), reason: 'hidden_fault', note: '' },
    {
      of: `requote ${detail.summary.id} ${detail.summary.currentCycle}`,
      check: checkRequote,
      // The reason and the note pass through as they are, while the prices are reduced to the
      // changed ones. If 3000 becomes 3500 and a second price of 2000 stays, the offer holds one
      // entry, with 3500. The ! after numberIn holds because changedPrices has already dropped
      // amounts that give no number.
      save({ prices, ...requote }) {
        const offer = {
          ...requote,
          caseId: detail.summary.id,
          prices: changedPrices(prices).map(({ id: itemId, amount }) => ({
            itemId,
            amount: numberIn(amount)!,
          })),
        };
        // Handed over as a function and not started here: tellingNews has to load the repair as it
        // was before the write, or it could not tell what is new.
        const write = () => container.read(syncWriterProvider).transaction(requoteCase, offer);
        return tellingNews(container, offer.caseId, write);
      },
      done: () => close(true),
      failed: texts.notSaved,
    },
  );
  const { prices } = form.values;
  const before = sumOf(prices, (price) => price.before ?? 0);
  // An amount that gives no number counts at its old price, so the total does not drop while a
  // field is empty. With prices of 3000 and 5000 and the first changed to 4000, before is 8000,
  // after is 9000 and the difference is 1000. A device without a price counts as 0 until one is
  // entered.
  const after = sumOf(prices, (price) => numberIn(price.amount) ?? price.before ?? 0);
  const billed = useWatch(billedCaseProvider(detail.summary.id)).data;
  const offers = changedPrices(prices).map(({ id, amount }) => ({ id, proposedPrice: amount }));
  // Undefined until the bill has loaded. Its row is shown only if it differs from after, as it
  // would otherwise repeat the same sum.
  const due = billed && customerPays(billed, offers);
  // Set when the problem concerns the list as a whole, which is when checkRequote returns one text
  // for it. A single note shows that text, and errorId ties the amount fields to the note.
  const unchanged = form.error('prices');
  const errorId = useId();
  return (
    <FormDialog
      title={t(texts.title, { reference: isolate(caseDisplayReference(detail.summary)) })}
      form={form}
      saveLabel={t(texts.saveVersion)}
      testIds={{ save: 'requote-save' }}
    >
      {decidedDevices(detail).length > 0 && <SamePrice repair={detail.summary} />}
      {form.lines('prices').map((price, index) => (
        <Stack key={price.key}>
          <DeviceTitle device={devices[index]!} />
          <Note>{t(texts.currentPrice, { price: format.money(price.values.before ?? 0) })}</Note>
          <AmountField
            {...price.field('amount')}
            label={t(texts.newPrice)}
            errorId={unchanged && errorId}
            centimes
            plain
            required={price.values.before !== undefined}
            testId={`requote-price-${price.values.id}`}
          />
        </Stack>
      ))}
      {unchanged && (
        <Note tone="danger" id={errorId} testId="requote-error-unchanged">
          {unchanged}
        </Note>
      )}
      <SelectField
        {...form.field('reason')}
        label={t(texts.reason)}
        options={reasons.map((value) => ({ value, label: t(quoteReasons.labels[value]) }))}
        required
        testId="requote-reason"
      />
      <TextField
        {...form.field('note')}
        label={t(texts.note)}
        lines={2}
        maxLength={textLimits.repair.moveNote}
        testId="requote-note"
      />
      <Totals
        totals={[
          { label: t(texts.difference), amount: after - before },
          { label: t(texts.newTotal), amount: after, sum: true },
          due !== undefined &&
            due !== after && { label: t(texts.withAllBesides), amount: due, testId: 'requote-customer-pays' },
        ]}
      />
      <Note>{t(texts.mustBeApproved)}</Note>
    </FormDialog>
  );
}

/** Many open this form only because the customer wants their device back, or agrees after all. */
function SamePrice({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  function askAgain() {
    // No value is passed because nothing was saved, so openRequote resolves to false. Nothing here
    // waits for the contact that opens next.
    close();
    void openContact(container, repair, 'decision', { asksAgain: true });
  }
  return (
    <Row>
      <IntentButton
        label={t(changesMind)}
        icon={mdiAccountConvertOutline}
        variant="outline"
        size="m"
        onPress={askAgain}
        testId="requote-same-price"
      />
    </Row>
  );
}

function priceOf(device: CaseDevice): NewPrice {
  // A null price becomes undefined, so before and amount start out as the same value and isSame,
  // which compares with ===, holds until somebody types.
  const price = devicePrice(device) ?? undefined;
  return { id: device.id, before: price, amount: price };
}

/**
 * An emptied field is dropped here, not sent as a removed price. If the device had a price,
 * checkRequote reports the empty field as a problem.
 */
function changedPrices(prices: readonly NewPrice[]): readonly NewPrice[] {
  return prices.filter(({ amount, before }) => numberIn(amount) !== undefined && amount !== before);
}

/**
 * Also true if both are undefined, which is how a device without a price may stay without one.
 */
const isSame = ({ amount, before }: NewPrice) => amount === before;

function checkRequote({ prices }: Requote): Problems<Requote> {
  // Has to come before the checks of single prices: with nothing changed those would find no
  // problem, and an offer without prices would be saved.
  if (prices.every(isSame)) return { prices: texts.nothingChanged };
  // Unchanged prices are not checked. Clearing a price of 3000 is a change and is reported as
  // missing, while changing it to 0 is allowed.
  return {
    prices: prices.map((price) => ({
      amount: isSame(price)
        ? undefined
        : (missing(price.amount) ?? wrongAmount(price.amount, { mayBeZero: true, centimes: true })),
    })),
  };
}
