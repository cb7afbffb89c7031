import { mdiTable, mdiViewAgendaOutline, mdiViewColumnOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { activeCaseLayoutProvider, activeCaseSwimlaneProvider } from '../../data/lists/active-case-view.ts';
import styles from './layout-choice.module.css';
import * as texts from './texts.ts';

/** A table or a board, and what divides the board into lanes. */
export function LayoutChoice() {
  const t = useText();
  const container = useContainer();
  const layout = useWatch(activeCaseLayoutProvider);
  const grouping = useWatch(activeCaseSwimlaneProvider);
  const isOnPhone = useFormFactor() === 'phone';
  const hasLanes = !isOnPhone && layout === 'board';
  return (
    <div className={styles.choices}>
      {hasLanes && (
        <SelectField
          label={t(texts.grouping)}
          hideLabel
          icon={mdiViewAgendaOutline}
          value={grouping}
          onChange={(value) => container.set(activeCaseSwimlaneProvider, value)}
          options={(['none', 'technician', 'priority'] as const).map((value) => ({
            value,
            label: t(texts.groupings[value]),
          }))}
          testId="cases-swimlane"
        />
      )}
      <SegmentedChoice
        label={t(texts.layout)}
        value={layout}
        onChange={(value) => container.set(activeCaseLayoutProvider, value)}
        options={[
          { value: 'list', label: t(texts.layouts.list), icon: mdiTable },
          { value: 'board', label: t(texts.layouts.board), icon: mdiViewColumnOutline },
        ]}
        iconOnly={isOnPhone}
        testId="cases-layout"
      />
    </div>
  );
}
