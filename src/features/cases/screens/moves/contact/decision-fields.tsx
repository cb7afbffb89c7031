/*
 * Draws the part of the contact form in which each device's price is accepted or refused. A choice
 * goes up through `onAnswer`, and the form that comes back down decides what is shown: which
 * answers are offered, the error below the rows and the status to which they lead. Permissions,
 * possible moves, told prices and the bill are watched, so the section follows them while it is
 * open.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses, itemDecisions } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { billedCaseProvider } from '../../../data/bill/case-content.ts';
import { paidForVisit } from '../../../data/bill/paid-for-visit.ts';
import { type CaseDetail, isUnrepairable } from '../../../data/detail/case-detail.ts';
import { toldPricesProvider } from '../../../data/detail/told-prices.ts';
import { caseMovesProvider } from '../../../data/workflow/case-moves.ts';
import { AnswerFields } from './answer-fields.tsx';
import { type ContactForm, type DeviceAnswer, mayAnswer, statusAfter } from './contact-form.ts';
import * as texts from './texts.ts';

interface DecisionFieldsProps {
  form: FormFields<ContactForm>;
  detail: CaseDetail;
  /** The customer has given these answers before. */
  isSame: boolean;
  /**
   * Gets the device's id with each choice. `DecisionFields` does not put the choice into the form
   * itself, so the parent has to.
   */
  onAnswer: (answer: Pick<DeviceAnswer, 'id' | 'isAccepted'>) => void;
}

/** The customer's answers to the price of each device, and the status to which they lead. */
export function DecisionFields({ form, detail, isSame, onAnswer }: DecisionFieldsProps) {
  const t = useText();
  const maySetPrice = useWatch(currentPermissionsProvider).has('cases.set_price');
  const moves = useWatch(caseMovesProvider);
  // Has no data until the told prices are read. The rows are drawn meanwhile, without a told
  // price.
  const told = useWatch(toldPricesProvider(detail.summary.id)).data;
  return (
    <Section title={t(isUnrepairable(detail) ? itemDecisions.labels.not_repairable : texts.decision)}>
      <Stack gap={4}>
        {form.lines('answers').map((answer) => (
          <AnswerFields
            key={answer.key}
            device={detail.devices.find(({ id }) => id === answer.values.id)!}
            answer={answer}
            told={told?.get(answer.values.id)}
            maySetPrice={maySetPrice}
            onAnswer={(isAccepted) => onAnswer({ id: answer.values.id, isAccepted })}
            isOffered={(isAccepted) =>
              mayAnswer(form.values, { id: answer.values.id, isAccepted }, { detail, moves })
            }
          />
        ))}
        {form.error('answers') && (
          <Note tone="danger" testId="decision-unchanged">
            {form.error('answers')}
          </Note>
        )}
        <Outcome caseId={detail.summary.id} status={isSame ? undefined : statusAfter(form.values, detail)} />
      </Stack>
    </Section>
  );
}

/**
 * Names the resulting status, or nothing if there is none, as when the answers are the same as
 * before. A refusal also tells what was already paid: with 500 paid the second note appears, with
 * 0 it does not.
 */
function Outcome({ caseId, status }: { caseId: string; status: CaseStatus | undefined }) {
  const t = useText();
  const format = useFormats();
  const billed = useWatch(billedCaseProvider(caseId)).data;
  // Counts as 0 until the bill is read, which keeps the note about the deposit hidden instead of
  // showing a wrong amount.
  const paid = billed ? paidForVisit(billed) : 0;
  // Has to stay below the hooks: the status comes and goes with the answers, and React needs the
  // same hooks in each render.
  if (!status) return null;
  return (
    <Stack gap={2}>
      <Note size="m" testId="decision-target">
        {t(texts.resultingStatus, { status: t(caseStatuses.labels[status]) })}
      </Note>
      {status === 'quote_refused' && paid > 0 && (
        <Note size="m" testId="decision-deposit">
          {t(texts.depositLeft, { amount: format.money(paid) })}
        </Note>
      )}
    </Stack>
  );
}
