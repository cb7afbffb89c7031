import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { partMatchesProvider } from '../../data/catalogue/part-list.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { activatePart } from '../../screens/actions/activate-part.ts';
import { PartMatch } from './part-match.tsx';
import { noPartFound } from './texts.ts';
import { useNewPart } from './use-new-part.ts';

const askForPart = text(
  'Un membre qui gère le catalogue peut ajouter des pièces dans « Pièces & stock ».',
  'A member who manages the catalogue can add parts in “Parts & stock”.',
  'يمكن لعضو يدير الكتالوج إضافة قطع من «القطع والمخزون».',
);

const areInactive = text(
  'Pièces désactivées : en choisir une la réactive.',
  'Deactivated parts: choosing one activates it again.',
  'قطع معطّلة: اختيار إحداها يعيد تفعيلها.',
);

interface NoPartFoundProps {
  searched: string;
  /** Called with the part that the member has made instead. */
  onMade: (part: PartSummary) => unknown;
  testId: string;
}

interface InactivePartsProps {
  searched: string;
  onActivated: (part: PartSummary) => unknown;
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
        <>
          {searched.trim() && <InactiveParts searched={searched} onActivated={onMade} testId={testId} />}
          <Row>
            <IntentButton {...add} variant="outline" />
          </Row>
        </>
      ) : (
        <Note>{t(askForPart)}</Note>
      )}
    </Stack>
  );
}

/** The parts that are only deactivated. Otherwise somebody would make them a second time. */
function InactiveParts({ searched, onActivated, testId }: InactivePartsProps) {
  const t = useText();
  const container = useContainer();
  const found = usePortion(3, (limit) =>
    partMatchesProvider({ search: searched, inactiveOnly: true, limit }),
  );
  // Once it is active, these rows make room for it: it has to be passed on before.
  const activate = useAction(async (part: PartSummary) => onActivated(await activatePart(container, part)));
  if (!found.count) return null;
  return (
    <div>
      <Note>{t(areInactive)}</Note>
      {found.data?.map((part) => (
        <PartMatch key={part.id} part={part} onPick={activate.run} testId={`${testId}-inactive-${part.id}`} />
      ))}
      <Rest of={found} />
    </div>
  );
}
