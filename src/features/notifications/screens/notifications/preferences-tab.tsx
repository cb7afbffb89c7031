/*
 * Shows a row of checkboxes for each event and saves every change at once, without a separate save
 * button. The boxes are drawn from the provider and keep no state of their own, so a click shows
 * only after the server's answer, with all preferences, has been stored there. One change is saved
 * at a time: meanwhile the rows get no `onChange`, which disables all boxes.
 */
import { staffEvents } from '#core/codes/staff-events.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { preferencesProvider, setPreference } from '../../data/preference-list.ts';
import {
  type EventPreferences,
  mayChange,
  type NotificationChannel,
  notificationChannels,
} from '../../data/preferences.ts';
import * as texts from '../../texts.ts';

/**
 * Needs an entry for each of `notificationChannels`, because `EventRow` looks up its labels here
 * by channel.
 */
const channelNames = { in_app: texts.inApp, push: texts.push };

/** Chooses which notifications the member gets, and how. */
export function PreferencesTab() {
  const t = useText();
  const container = useContainer();
  const preferences = useWatch(preferencesProvider).data;
  // `setPreference` stores the server's answer before it finishes, so the new values are already
  // in the provider when the message about success appears.
  const saving = useAction(
    (event: string, channel: NotificationChannel, isOn: boolean) =>
      setPreference(container, event, channel, isOn),
    () => showSnack(container, t(texts.saved)),
    { failed: texts.notSaved },
  );
  // Only missing preferences end here. An empty map counts as loaded and gives a section without
  // rows.
  if (!preferences) {
    return (
      <NoDataView
        of={preferencesProvider}
        skeleton={{ variant: 'list', count: 6 }}
        failed={{ title: t(texts.loadFailed), testId: 'notification-preferences-load-error' }}
      />
    );
  }
  return (
    <Stack>
      <Note size="m">{t(texts.explanation)}</Note>
      <Section>
        {[...preferences].map(([event, channels]) => (
          <EventRow
            key={event}
            event={event}
            channels={channels}
            onChange={saving.busy ? undefined : (channel, isOn) => saving.run(event, channel, isOn)}
          />
        ))}
      </Section>
    </Stack>
  );
}

interface EventRowProps {
  event: string;
  channels: EventPreferences;
  /** Undefined while another change is saved. */
  onChange: ((channel: NotificationChannel, isOn: boolean) => void) | undefined;
}

/**
 * `onChange` does double duty: it reports a click, and its absence disables every box of the row.
 */
function EventRow({ event, channels, onChange }: EventRowProps) {
  const t = useText();
  const name = nameOfCode(t, staffEvents, event);
  // Devices announce what is new in the list, so what never gets there is not pushed either.
  const isSilent = channels.in_app?.enabled === false;
  // With 'in_app' off and 'push' on, the push box is shown unchecked and disabled, but the stored
  // preference is still on, so the box is checked again once 'in_app' is. If the event has no
  // 'in_app' at all, `isSilent` is false and push can be changed as usual.
  const boxes = notificationChannels.map((channel) => {
    // Undefined if the server sent nothing usable for this channel. The expression below is then
    // undefined as well, and React draws no box.
    const preference = channels[channel];
    const hasNothing = channel === 'push' && isSilent;
    return (
      preference && (
        <Checkbox
          key={channel}
          label={t(channelNames[channel])}
          checked={preference.enabled && !hasNothing}
          onChange={(isOn) => onChange?.(channel, isOn)}
          detail={preference.locked ? t(texts.requiredChannel) : undefined}
          disabled={!onChange || !mayChange(preference) || hasNothing}
          testId={`notification-pref-${event}-${channel}`}
        />
      )
    );
  });
  return (
    <SectionRow
      label={name}
      end={
        <FieldGroup label={name} hideLabel>
          <Row gap={5}>{boxes}</Row>
        </FieldGroup>
      }
    />
  );
}
