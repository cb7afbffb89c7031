/*
 * Lists the devices that a customer has brought in, each with its serial number, the number of its
 * repairs and the date of the last one. One provider feeds both the rows and the loading view of
 * TabList. The end of a row holds one entry for each visit, which opens that repair if the
 * navigation offers a way to it.
 */
import { mdiCellphone } from '@mdi/js';
import { repairCount } from '#core/l10n/counts/repairs.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { type CustomerDevice, customerDevicesProvider } from '#features/cases/data/index.ts';
import { casePath } from '#features/cases/index.ts';
import * as texts from '../texts.ts';
import { TabList } from './tab-list.tsx';

export function DevicesTab({ customerId }: { customerId: string }) {
  const provider = customerDevicesProvider(customerId);
  // The key is made of serial, brand and model. A null part joins as an empty string, so a device
  // without a serial gets a key like "|A|B". Keys stay distinct only while the provider returns
  // one entry for each such combination.
  return (
    <TabList
      name="customer-devices"
      of={provider}
      rows={useWatch(provider)}
      empty={{ icon: mdiCellphone, title: texts.noDevices, message: texts.noDevicesHint }}
    >
      {(device) => <Device key={[device.serial, device.brand, device.model].join('|')} device={device} />}
    </TabList>
  );
}

/** One device with all its repairs. */
function Device({ device: { brand, model, serial, visits } }: { device: CustomerDevice }) {
  const t = useText();
  const format = useFormats();
  const wayTo = useWayTo();
  // Blank parts are dropped before joining. Brand " A " with no model gives "A", and two blank
  // parts give an empty string, which falls back to the text for a missing model.
  const name = [brand, model].map((word) => word?.trim()).filter(Boolean);
  // Takes the first visit as the latest, so it relies on the provider listing the newest first.
  // With no visits it is undefined, and the date is left out below.
  const last = visits[0];
  const history = [
    t(repairCount, { count: visits.length }),
    last && t(texts.lastRepair, { date: format.date(last.receivedAt) }),
  ];
  return (
    <SectionRow
      label={name.join(' ') || t(texts.noModel)}
      detail={[serial ? isolate(serial) : t(texts.noSerial), joinFacts(history)].join('\n')}
      end={visits.map(({ caseId, reference }) => {
        const onPress = wayTo(casePath(caseId));
        const label = isolate(reference);
        // Without a handler the reference stays readable as plain text instead of becoming a
        // button that does nothing.
        if (!onPress) return <Note key={caseId}>{label}</Note>;
        return (
          <IntentButton
            key={caseId}
            label={label}
            variant="transparent"
            size="m"
            onPress={onPress}
            testId={`customer-device-case-${caseId}`}
          />
        );
      })}
    />
  );
}
