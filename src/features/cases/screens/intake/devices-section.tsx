import { mdiPlus } from '@mdi/js';
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import { IntakeDeviceCard } from '../../components/intake-device/intake-device-card.tsx';
import { newDevice } from '../../data/intake/device-families.ts';
import { type IntakeFormState, MOST_DEVICES } from '../../data/intake/intake-form-state.ts';
import { addDevice } from './texts.ts';

/** The devices that the customer leaves, with a card for each. */
export function DevicesSection({ form }: { form: FormOf<IntakeFormState> }) {
  const t = useText();
  const container = useContainer();
  const categories = useWatch(deviceCategoriesProvider).data;
  const cards = useRef<HTMLDivElement>(null);
  const devices = form.lines('devices');
  useScanner((serial) => {
    // On a phone, the devices are a step of their own. Scans made on another step are not serial numbers.
    if (!cards.current?.checkVisibility()) return;
    devices.find(({ values }) => !values.serial)?.change({ serial });
  });

  /**
   * Adds a device and moves the focus to its category. Not into a text field: there, a scanned serial number would be
   * typed into the wrong place.
   */
  async function addNext() {
    // Whoever adds one right after the page has opened can be faster than the categories are read.
    const device = newDevice(categories ?? (await container.load(deviceCategoriesProvider)));
    flushSync(() => form.addLine('devices', device));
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
              onRemove={devices.length > 1 ? device.remove : undefined}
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
