/*
 * Shows what a merge would do, from the preview the server gave. Fields with two different values
 * get a radio group each, and a table sets side by side what is combined from both records.
 * Warnings, the counts of repairs and payments and a final notice follow. The view keeps no state:
 * a choice goes up through onChoose and comes back in the choices map, which takes precedence over
 * the choice in the preview.
 */
import type { ReactNode } from 'react';
import { customerTypes, smsLanguages } from '#core/codes/customers.ts';
import { mergeAttachSummary, paymentsToAttach, repairsToAttach } from '#core/l10n/counts/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { no, yes } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { CustomerFlagBadges } from '../../components/customer-flag-badges.tsx';
import type {
  DescribedCustomer,
  MergeField,
  MergePreview,
  MergeSide,
} from '../../data/customer-online-api.ts';
import styles from './merge-preview-view.module.css';
import * as texts from './texts.ts';

/** The fields that can be chosen, under the server's names. */
const fieldLabels: Readonly<Record<string, Text>> = {
  name: texts.name,
  type: texts.type,
  company_name: texts.companyName,
  nif: text('NIF', 'NIF', 'NIF'),
  email: texts.email,
  address: texts.address,
  wilaya: texts.wilaya,
  city: texts.city,
  sms_locale: texts.smsLocale,
};

interface MergePreviewViewProps {
  preview: MergePreview;
  choices: ReadonlyMap<string, MergeSide>;
  /**
   * Gets the server's name of the field, such as company_name, which is also the key in choices.
   */
  onChoose: (field: string, side: MergeSide) => void;
}

/** The fields in which the two records differ, with a choice for each, and everything that is kept from both. */
export function MergePreviewView({ preview, choices, onChoose }: MergePreviewViewProps) {
  const t = useText();
  const { target, source, fields, caseCount, paymentCount, warnings } = preview;
  // A choice only makes sense between two different values.
  const shown = fields.filter(({ field, values }) => {
    // Values are compared without outer spaces. "Oran " and "Oran" count as equal and an empty
    // value against "Oran" leaves nothing to choose, so neither pair is shown. A field without a
    // label here is left out too. For all of these the choice of the preview stands.
    const [kept, other] = [values.target.trim(), values.source.trim()];
    return fieldLabels[field] && kept && other && kept !== other;
  });
  return (
    <Stack gap={4} testId="customer-merge-preview">
      {shown.length > 0 && <Note size="m">{t(texts.chooseValues)}</Note>}
      {shown.map((field) => (
        <FieldChoice
          key={field.field}
          field={field}
          value={choices.get(field.field) ?? field.choice}
          onChoose={(side) => onChoose(field.field, side)}
        />
      ))}
      <BothKept preview={preview} />
      {warnings.map((code) => (
        <Banner
          key={code}
          tone="warning"
          message={warningOf(code)}
          testId={`customer-merge-warning-${code}`}
        />
      ))}
      <div>
        <p className={styles.counts} data-testid="customer-merge-counts">
          {t(mergeAttachSummary, {
            repairs: t(repairsToAttach, { count: caseCount }),
            payments: t(paymentsToAttach, { count: paymentCount }),
          })}
        </p>
        <Note tone="danger">{t(texts.final)}</Note>
      </div>
    </Stack>
  );

  // A function declaration is hoisted, so the markup above can call it although it stands after
  // the return.
  function warningOf(code: string): string {
    const words = warningTexts[code];
    // With || a reason that is null or blank after trimming becomes a dash, so the sentence has no
    // empty brackets. A code without a text is shown as it is, which keeps a new server warning
    // visible.
    return words ? t(words, { reason: source.blacklistReason?.trim() || '—', name: target.name }) : code;
  }
}

/**
 * The keys are the server's warning codes and must match them exactly.
 */
const warningTexts: Readonly<Record<string, Text>> = {
  source_blacklisted: texts.becomesBlacklisted,
  source_vip: texts.becomesVip,
  source_pays_late: texts.becomesLate,
  marketing_consent_lost: texts.consentLost,
};

interface FieldChoiceProps {
  field: MergeField;
  value: MergeSide;
  onChoose: (side: MergeSide) => void;
}

function FieldChoice({ field: { field, values }, value, onChoose }: FieldChoiceProps) {
  const t = useText();
  const label = fieldLabels[field];
  // Turns the stored value of one side into words for the user. Type and SMS language are stored
  // as codes and need a label in the current language; other fields are shown as typed, without
  // outer spaces.
  const written = (side: MergeSide): string => {
    const word = values[side].trim();
    if (!word) return '—';
    if (field === 'type') return t(customerTypes.labels[customerTypes.read(word)]);
    return field === 'sms_locale' ? t(smsLanguages.labels[smsLanguages.read(word)]) : word;
  };
  return (
    <RadioGroup
      label={label ? t(label) : field}
      row
      value={value}
      onChange={onChoose}
      options={[
        { value: 'target', label: written('target') },
        { value: 'source', label: written('source') },
      ]}
      testId={`customer-merge-field-${field}`}
    />
  );
}

/**
 * One row of the table. The function is called once for each record, and a falsy result is shown
 * as a dash.
 */
interface KeptRow {
  readonly label: Text;
  readonly of: (side: DescribedCustomer) => ReactNode;
  readonly note?: string;
}

/** What is kept from both records, such as their phone numbers. */
function BothKept({ preview: { target, source, tags } }: { preview: MergePreview }) {
  const t = useText();
  const format = useFormats();
  // Target comes first, in the same order as the two options of a field choice, so the left and
  // right sides mean the same record throughout.
  const sides = [target, source];
  // A row that has nothing to tell stands as false and is filtered out before rendering.
  const rows: (KeptRow | false)[] = [
    {
      label: texts.phones,
      // The length check matters: an empty array is truthy, so without it a record with no phones
      // would get a blank cell instead of a dash.
      of: ({ phones }) =>
        phones.length > 0 &&
        phones.map((phone) => (
          <p key={phone} className={styles.phone}>
            {format.phone(phone)}
          </p>
        )),
      note: t(texts.allPhonesKept),
    },
    sides.some((side) => side.tags.length > 0) && {
      label: texts.tags,
      // An empty list joins to an empty string, which the table turns into a dash. The note lists
      // the combined tags from the preview, not a union made here.
      of: (side) => side.tags.join(', '),
      ...(tags.length > 0 && { note: t(texts.tagsCombined, { tags: tags.join(', ') }) }),
    },
    Boolean(source.notes?.trim()) && {
      label: texts.notes,
      // The notes themselves are not printed; the ellipsis just marks that a record has some. The
      // row depends on the source alone, since its notes are the ones that get appended.
      of: ({ notes }) => notes && '…',
      note: t(texts.notesAppended),
    },
    sides.some(isFlagged) && {
      label: texts.flags,
      // The check comes first because a React element is truthy even when it draws nothing, so a
      // record without flags would miss its dash.
      of: (side) => isFlagged(side) && <CustomerFlagBadges customer={side} compact />,
      note: t(texts.flagsKept),
    },
    target.marketingConsent !== source.marketingConsent && {
      label: texts.consent,
      // The row appears when the two answers differ. One yes and one no means that consent is not
      // kept, as the note explains.
      of: ({ marketingConsent }) => t(marketingConsent ? yes : no),
      note: t(texts.consentKept),
    },
  ];
  return (
    <table className={styles.table}>
      <tbody>
        {rows
          .filter((row) => row !== false)
          .map(({ label, of, note }) => (
            <tr key={label.en}>
              <th scope="row">
                {t(label)}
                {note && <Note>{note}</Note>}
              </th>
              {sides.map((side) => (
                <td key={side.id}>{of(side) || '—'}</td>
              ))}
            </tr>
          ))}
      </tbody>
    </table>
  );
}

/**
 * One set flag is enough, on either record, for the row of flags to appear.
 */
function isFlagged({ isVip, isBlacklisted, paysLate }: DescribedCustomer): boolean {
  return isVip || isBlacklisted || paysLate;
}
