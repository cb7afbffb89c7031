import { mdiWrenchOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import * as texts from './texts.ts';

/** There is no such repair, or none that this member may see. */
export function NoSuchCase({ testId }: { testId: string }) {
  const t = useText();
  return (
    <UnlessArriving>
      <StateView
        icon={mdiWrenchOutline}
        title={t(texts.notFound)}
        message={t(texts.notFoundDetail)}
        testId={testId}
      />
    </UnlessArriving>
  );
}
