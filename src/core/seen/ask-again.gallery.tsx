/*
 * Offers a button for each sample set of changed facts, which opens the real question about them,
 * so that its different forms can be looked at side by side. The answer is not used.
 */
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { askAgain } from './ask-again.tsx';
import type { ChangedFact } from './changed-meanwhile.ts';

/**
 * Each key becomes the label and the end of the test id, such as `changed-price`. The sets differ
 * in form: with and without a table, one fact or two, short values, a long sentence and
 * right-to-left text.
 */
const changes: Readonly<Record<string, readonly ChangedFact[]>> = {
  price: [{ table: 'quotes', field: 'total', seen: 500_000, standing: 1_250_000 }],
  status: [{ table: 'quotes', field: 'status', seen: 'sent', standing: 'accepted' }],
  stock: [{ field: 'stock', seen: 5, standing: 2 }],
  reason: [
    {
      table: 'customers',
      field: 'blacklistReason',
      seen: 'لا يدفع',
      standing: "N'est jamais venu chercher ses trois téléphones, et insulte le personnel à chaque appel",
    },
  ],
  payment: [
    { field: 'amount', seen: 450_000, standing: 300_000 },
    { field: 'owed', seen: 0, standing: 150_000 },
  ],
  part: [{ table: 'case_parts', field: 'state', seen: 'planned', standing: 'used' }],
};

export function AskAgain() {
  // Taken while rendering, since a hook cannot be called from within `onPress`.
  const container = useContainer();
  return (
    <Sample name="what somebody decided on has changed meanwhile">
      {Object.entries(changes).map(([name, facts]) => (
        <IntentButton
          key={name}
          label={name}
          variant="outline"
          onPress={() => askAgain(container, facts)}
          testId={`changed-${name}`}
        />
      ))}
    </Sample>
  );
}
