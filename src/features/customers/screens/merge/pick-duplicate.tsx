/*
 * Finds the record to merge with the given customer. The typed text becomes a search in the
 * customer matches, whose results arrive in portions and are listed with phone number and repairs.
 * A press hands the whole record to onPick, and the parent then moves on to the preview.
 */
import { mdiAccountOutline } from '@mdi/js';
import { useState } from 'react';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { customerMatchesProvider } from '../../data/customer-matches.ts';
import type { MergeParty } from './merge-dialog.tsx';
import { usePartyWords } from './parties.tsx';
import * as texts from './texts.ts';

interface PickDuplicateProps {
  /** The customer whose second record is searched. */
  customer: MergeParty;
  /**
   * Comes from the parent, which sets it when the user tries to merge without picking.
   */
  error: string | undefined;
  onPick: (duplicate: MergeParty) => void;
}

/** Searches for the other record of the same person. */
export function PickDuplicate({ customer, error, onPick }: PickDuplicateProps) {
  const t = useText();
  const wordsOf = usePartyWords();
  const [typed, setTyped] = useState('');
  // Outer spaces don't count: " a " is one character and too short, " ab " is two and is searched.
  const search = typed.trim();
  const isLongEnough = search.length >= 2;
  // A hook has to run on each render, so a text that is too short is passed as an empty search
  // instead of skipping the call. The customer's own id goes along, as a record can't be its own
  // duplicate.
  const matches = usePortion(10, (limit) =>
    customerMatchesProvider({ search: isLongEnough ? search : '', without: customer.id, limit }),
  );
  // The default list lets the rows below render while there is no data. An empty list alone
  // therefore doesn't mean that nobody was found, and that note also waits for the status 'data'.
  const { status, data: others = [] } = matches;
  return (
    <Stack>
      <TextField
        value={typed}
        onChange={setTyped}
        label={t(texts.pick)}
        placeholder={t(texts.pickHint)}
        icon={mdiAccountOutline}
        helper={isLongEnough ? undefined : t(texts.twoCharacters)}
        error={error}
        autoFocus
        testId="customer-merge-search"
      />
      {status === 'error' && <Note size="m">{t(texts.searchFailed)}</Note>}
      {isLongEnough && status === 'data' && others.length === 0 && (
        <Note size="m" testId="customer-merge-no-results">
          {t(texts.nobodyFound)}
        </Note>
      )}
      <div>
        {others.map((other) => (
          <SectionRow
            key={other.id}
            start={<Icon path={mdiAccountOutline} />}
            label={other.name}
            detail={joinFacts(wordsOf(other).slice(1))}
            onPress={() => onPick(other)}
            testId={`customer-merge-pick-${other.id}`}
          />
        ))}
        <Rest of={matches} testId="customer-merge-more" />
      </div>
    </Stack>
  );
}
