import { mdiTable, mdiViewColumnOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { activeCaseLayoutProvider } from '../../data/lists/active-case-view.ts';
import * as texts from './texts.ts';

export function LayoutChoice() {
  const t = useText();
  const container = useContainer();
  return (
    <SegmentedChoice
      label={t(texts.layout)}
      value={useWatch(activeCaseLayoutProvider)}
      onChange={(value) => container.set(activeCaseLayoutProvider, value)}
      options={[
        { value: 'list', label: t(texts.layouts.list), icon: mdiTable },
        {
          value: 'board',
          label: t(texts.layouts.board),
          icon: mdiViewColumnOutline,
          testId: 'cases-layout-board',
        },
      ]}
      iconOnly={useFormFactor() === 'phone'}
      testId="cases-layout"
    />
  );
}
