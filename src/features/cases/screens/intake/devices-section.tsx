import { mdiPlus } from '@mdi/js';
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { useWedgeScanner } from '#core/ui/scan/use-wedge-scanner.ts';
import { IntakeDeviceCard } from '../../components/intake-device/intake-device-card.tsx';
import { MOST_DEVICES } from '../../data/intake/intake-form-state.ts';
import { errorsOfDevice } from '../../data/intake/validate-intake.ts';
import { addDevice } from './texts.ts';
import type { Intake } from './use-intake.ts';

/** What the customer leaves, one card for each device. */
export function DevicesSection({ intake }: { intake: Intake }) {
  const t = useText();
  const { form, errors, photos, changeDevice, removeDevice, addPhoto, removePhoto } = intake;
  const { devices } = form;
  useWedgeScanner((serial) => {
    const unmarked = devices.find((device) => !device.serial);
    if (unmarked) changeDevice(unmarked.key, { serial });
  });

  const cards = useRef<HTMLDivElement>(null);
  /** The next device is described at once, from its category on: there a scanner still finds the serial number's field. */
  function addNext() {
    flushSync(intake.addDevice);
    const card = cards.current?.firstElementChild?.lastElementChild;
    card?.querySelector<HTMLElement>('[role=group] button')?.focus({ preventScroll: true });
    card?.scrollIntoView();
  }

  return (
    <Stack>
      <div ref={cards}>
        <Stack>
          {devices.map((device, index) => (
            <IntakeDeviceCard
              key={device.key}
              index={index}
              device={device}
              errors={errorsOfDevice(errors, index)}
              onChange={changeDevice}
              onRemove={devices.length > 1 ? removeDevice : undefined}
              photos={{ taken: photos[device.key] ?? [], onAdd: addPhoto, onRemove: removePhoto }}
            />
          ))}
        </Stack>
      </div>
      {devices.length < MOST_DEVICES && (
        <Row>
          <IntentButton
            label={t(addDevice)}
            icon={mdiPlus}
            variant="outline"
            size="m"
            onPress={addNext}
            testId="intake-add-item"
          />
        </Row>
      )}
    </Stack>
  );
}
