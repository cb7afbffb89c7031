import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { noPartFound } from './texts.ts';
import { useNewPart } from './use-new-part.ts';

const askForPart = text(
  'Un membre qui gère le catalogue peut ajouter des pièces dans « Pièces & stock ».',
  'A member who manages the catalogue can add parts in “Parts & stock”.',
  'يمكن لعضو يدير الكتالوج إضافة قطع من «القطع والمخزون».',
);

interface NoPartFoundProps {
  searched: string;
  /** Called with the part that the member has made instead. */
  onMade: (part: PartSummary) => unknown;
  testId: string;
}

/**
 * Takes the place of the parts that a search finds. Whoever may add parts makes the missing one here, others read who can.
 *
 *     {found.length === 0 && <NoPartFound searched={search} onMade={close} testId="quote-part-none" />}
 */
export function NoPartFound({ searched, onMade, testId }: NoPartFoundProps) {
  const t = useText();
  const add = useNewPart({ searched, onMade, testId: `${testId}-new` });
  return (
    <Stack gap={2}>
      <Note size="m" testId={testId}>
        {t(noPartFound)}
      </Note>
      {add ? (
        <Row>
          <IntentButton {...add} variant="outline" />
        </Row>
      ) : (
        <Note>{t(askForPart)}</Note>
      )}
    </Stack>
  );
}
