import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { openContact } from '../../moves/contact/open-contact.tsx';
import { overrun } from '../texts.ts';

interface OverrunBannerProps {
  repair: CaseSummary;
  /** By how many percent the price exceeds the agreed one. Undefined if that was 0. */
  percent: number | undefined;
  tone: 'warning' | 'danger';
  testId: string;
}

/** Warns that a price has risen so much that the customer should be told before they see the bill. */
export function OverrunBanner({ repair, percent, tone, testId }: OverrunBannerProps) {
  const t = useText();
  const container = useContainer();
  const mayEdit = useWatch(currentPermissionsProvider).has('cases.edit');
  const mayContact = mayEdit && !repair.demo && !isClosedStatus(repair.status);
  return (
    <Banner
      tone={tone}
      message={percent === undefined ? t(overrun.free) : t(overrun.percent, { percent })}
      {...(mayContact && {
        action: {
          label: t(overrun.contactAgain),
          onPress: () => openContact(container, repair),
          testId: `${testId}-recontact`,
        },
      })}
      testId={testId}
    />
  );
}
