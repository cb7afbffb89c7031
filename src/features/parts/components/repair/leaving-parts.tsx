import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { casePartStates } from '#core/codes/parts.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { yes } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Settling } from '#core/ui/actions/settling.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { type CasePartLine, casePartLinesProvider } from '../../data/repair/case-part-lines.ts';
import { type LeavingDevice, leavesOtherwise } from '../../data/repair/leaves-otherwise.ts';
import * as texts from './texts.ts';
import { useCasePartActions } from './use-case-part-actions.ts';

interface LeavingPartsProps {
  caseId: string;
  /** The devices that leave the shop. */
  devices: readonly LeavingDevice[];
}

/**
 * Asks of parts whether they leave with their device, where the books say something else: one that is only planned for a
 * repaired device, or one that was used in a device that goes back unrepaired. One tap corrects the stock. Shows nothing if
 * there are none.
 */
export function LeavingParts({ caseId, devices }: LeavingPartsProps) {
  const t = useText();
  const permissions = useWatch(currentPermissionsProvider);
  const lines = useWatch(casePartLinesProvider(caseId)).data ?? [];
  const [staying, setStaying] = useState<readonly string[]>([]);
  const open = lines.filter((line) => leavesOtherwise(line, devices) && !staying.includes(line.id));
  if (open.length === 0 || !permissions.has('parts.view') || !permissions.has('cases.edit')) return null;
  return (
    <Section title={t(texts.leaveWithDevice)} testId="leaving-parts">
      {open.map((line, place) => (
        <LeavingPart
          key={line.id}
          line={line}
          place={place}
          caseId={caseId}
          onStay={() => setStaying((others) => [...others, line.id])}
        />
      ))}
    </Section>
  );
}

interface LeavingPartProps {
  line: CasePartLine;
  /** The position in the list. */
  place: number;
  caseId: string;
  /** Called for a used part that stays in its device. */
  onStay: () => void;
}

function LeavingPart({ line, place, caseId, onStay }: LeavingPartProps) {
  const t = useText();
  const format = useFormats();
  const { use, takeOff } = useCasePartActions(line, caseId);
  const { id, name, qty, state, device } = line;
  const button = { variant: 'outline', size: 'm' } as const;
  return (
    <SectionRow
      label={`${format.quantity(qty)} × ${inOwnDirection(name)}`}
      detail={joinFacts([t(casePartStates.labels[state]), device])}
      end={
        <Settling meaning={String(place)}>
          <IntentButton
            {...button}
            label={t(yes)}
            loading={use.busy}
            onPress={state === 'used' ? onStay : use.run}
            testId={`leaving-part-yes-${id}`}
          />
          <IntentButton
            {...button}
            label={t(texts.backOnShelf)}
            intent="neutral"
            loading={takeOff.busy}
            onPress={takeOff.run}
            testId={`leaving-part-no-${id}`}
          />
        </Settling>
      }
      testId={`leaving-part-${id}`}
    />
  );
}
