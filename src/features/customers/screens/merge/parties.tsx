/*
 * Lets the user decide which of two records stays, and describes a record in words. The radio
 * group works with ids, while its callers work with whole records, so the chosen id is looked up
 * in the list before it is passed on. The describing hook also serves the search results.
 */
import { repairCount } from '#core/l10n/counts/repairs.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import type { MergeParty } from './merge-dialog.tsx';
import * as texts from './texts.ts';

interface PartiesProps {
  /**
   * Must contain the kept record itself, as the Kept and Archived labels compare by identity.
   */
  parties: readonly MergeParty[];
  kept: MergeParty;
  /**
   * Gets the object from parties, not a copy, because MergeTwo tells the two records apart by
   * identity.
   */
  onKeep: (party: MergeParty) => void;
  /** Returns to the search, to pick another record. */
  onChange: () => void;
}

/** The two records, with a choice of the one that stays. */
export function Parties({ parties, kept, onKeep, onChange }: PartiesProps) {
  const t = useText();
  const wordsOf = usePartyWords();
  return (
    <Stack gap={2} testId="customer-merge-parties">
      <RadioGroup
        label={t(texts.toKeep)}
        required
        value={kept.id}
        onChange={(id) => onKeep(parties.find((party) => party.id === id) ?? kept)}
        options={parties.map((party) => ({
          value: party.id,
          label: joinFacts(wordsOf(party)),
          detail: t(party === kept ? texts.kept : texts.archived),
        }))}
        testId="customer-merge-keep"
      />
      <Row>
        <IntentButton
          label={t(texts.change)}
          variant="transparent"
          size="m"
          onPress={onChange}
          testId="customer-merge-change"
        />
      </Row>
    </Stack>
  );
}

/** Returns a function that describes a record in a line: name, phone number and repairs. */
export function usePartyWords() {
  // The name stands first, which lets PickDuplicate drop it with slice(1). A null phone keeps its
  // place in the array and is left to joinFacts.
  const t = useText();
  const format = useFormats();
  return ({ name, primaryPhone, casesCount }: MergeParty) => [
    name,
    primaryPhone && format.phone(primaryPhone),
    t(repairCount, { count: casesCount }),
  ];
}
