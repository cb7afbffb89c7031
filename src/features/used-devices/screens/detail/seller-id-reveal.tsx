/*
 * Shows the seller's document number in full for a limited time after a press of the button. The
 * press runs an action that fetches the number, the result goes into local state, and a timer
 * clears that state again. Hiding by hand, the end of the timer and leaving the page all lead back
 * to the masked text. A counter of visits keeps a late answer from showing the number after the
 * page was left.
 */
import { mdiEyeOffOutline, mdiEyeOutline } from '@mdi/js';
import { useEffect, useRef, useState } from 'react';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import { sellerErased } from '../../components/texts.ts';
import { revealIdNumber } from '../../data/seller/reveal-id-number.ts';
import * as texts from './texts.ts';

const SHOWN_MS = 30_000;

interface SellerIdRevealProps {
  usedDeviceId: string;
  /** The text that is shown while the number is hidden. */
  hidden: string;
}

/** The end of the seller's document number. On request, all of it is shown for half a minute. */
export function SellerIdReveal({ usedDeviceId, hidden }: SellerIdRevealProps) {
  const t = useText();
  const container = useContainer();
  // Undefined means hidden, an object means shown. The number inside can itself be undefined,
  // which is displayed as an erased seller; a plain string could not tell that from hidden.
  const [shown, setShown] = useState<{ readonly number: string | undefined }>();
  const hiding = useDelay(() => setShown(undefined), SHOWN_MS);
  // Kept in a ref because it has to change without a render and be read by an answer that is still
  // under way.
  const visit = useRef(0);
  // Hides the number when the page is left, and ignores an answer that arrives afterwards.
  useEffect(
    () => () => {
      // Makes answers to earlier requests outdated: one asked at 0 finds 1 here and is dropped.
      visit.current++;
      setShown(undefined);
    },
    [],
  );
  const reveal = useAction(
    async () => {
      // Must be read before the await. Read afterwards, it would already hold the raised count,
      // and a late answer would pass as current.
      const asked = visit.current;
      return { asked, number: await revealIdNumber(container, usedDeviceId) };
    },
    ({ asked, number }) => {
      if (asked !== visit.current) return;
      setShown({ number });
      // The time starts when the number appears, so waiting for the answer takes nothing off the
      // 30 seconds.
      hiding.start();
    },
    { showsError: true },
  );
  // Serves both the button and the retry in the offline banner.
  function show() {
    reveal.forget();
    void reveal.run();
  }
  // Stops the timer as well, since nothing is left for it to hide.
  function hide() {
    hiding.cancel();
    setShown(undefined);
  }
  // Only this kind of error offers a retry and shows its own message. Other failures get a general
  // text in the stronger tone, without a retry.
  const isOffline = reveal.error instanceof ServerNeeded;
  return (
    <Stack gap={2} testId="seller-id-reveal">
      <LabelValueRow
        label={t(texts.idDocument)}
        value={shown ? (shown.number ? isolate(shown.number) : t(sellerErased)) : hidden}
        testId="seller-id-number"
      />
      <Row>
        <IntentButton
          {...(shown
            ? { label: t(texts.hideNumber), icon: mdiEyeOffOutline, onPress: hide, testId: 'seller-id-hide' }
            : { label: t(texts.showNumber), icon: mdiEyeOutline, onPress: show, testId: 'seller-id-show' })}
          intent="neutral"
          variant="outline"
          size="m"
          loading={reveal.busy}
        />
      </Row>
      <Note>{t(texts.isLogged)}</Note>
      {reveal.message !== undefined && (
        <Banner
          tone={isOffline ? 'warning' : 'danger'}
          message={isOffline ? reveal.message : t(texts.notShown)}
          {...(isOffline && { action: { label: t(retry), onPress: show, testId: 'seller-id-retry' } })}
          testId={isOffline ? 'seller-id-offline' : 'seller-id-error'}
        />
      )}
    </Stack>
  );
}
