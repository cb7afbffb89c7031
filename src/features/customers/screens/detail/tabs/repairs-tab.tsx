/*
 * Lists the customer's repairs with reference, intake date, device and status, each row leading to
 * its case. The watched provider supplies the rows and also tells TabList what to show while there
 * are none.
 */
import { mdiWrenchOutline } from '@mdi/js';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { useWatch } from '#core/providers/react.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import {
  type CaseSummary,
  caseDeviceLine,
  caseDisplayReference,
  customerCasesProvider,
} from '#features/cases/data/index.ts';
import { CaseStatusBadge, casePath } from '#features/cases/index.ts';
import { noRepairs, noRepairsHint } from '../texts.ts';
import { TabList } from './tab-list.tsx';

const cycle = text('Cycle {number}', 'Cycle {number}', 'الدورة {number}');

export function RepairsTab({ customerId }: { customerId: string }) {
  const provider = customerCasesProvider(customerId);
  return (
    <TabList
      name="customer-cases"
      of={provider}
      rows={useWatch(provider)}
      empty={{ icon: mdiWrenchOutline, title: noRepairs, message: noRepairsHint }}
    >
      {(repair) => <Repair key={repair.id} repair={repair} />}
    </TabList>
  );
}

function Repair({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  const wayTo = useWayTo();
  const { id, receivedAt, currentCycle, status } = repair;
  // The cycle is mentioned only from the second one on: a repair in cycle 1 adds `false` to the
  // list, one in cycle 2 adds "Cycle 2".
  const facts = [
    format.date(receivedAt),
    caseDeviceLine(repair),
    currentCycle > 1 && t(cycle, { number: currentCycle }),
  ];
  // The reference is isolated so that its letters and digits keep their order inside right-to-left
  // text.
  return (
    <SectionRow
      label={isolate(caseDisplayReference(repair))}
      detail={joinFacts(facts)}
      end={<CaseStatusBadge status={status} />}
      onPress={wayTo(casePath(id))}
      testId={`customer-case-${id}`}
    />
  );
}
