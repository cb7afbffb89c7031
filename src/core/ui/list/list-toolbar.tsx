import { mdiFilterOffOutline } from '@mdi/js';
import type { MouseEvent, ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { clearFilters } from '#core/l10n/messages.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { useFormFactor } from '../layout/form-factor.ts';
import styles from './list-toolbar.module.css';

interface ListToolbarProps {
  search?: ReactNode;
  /** Chips, a period, select fields. On a phone they are in one line, which scrolls sideways. */
  filters?: ReactNode;
  /** Only given while a filter is on. Shows the button that clears the filters. */
  onClearFilters?: (() => void) | undefined;
  actions?: ReactNode;
  testId?: string;
}

/**
 * The search, filters and actions above a list.
 *
 *     <ListToolbar
 *       search={<SearchField label={t(texts.search)} value={filter.search} onSearch={search} canScan />}
 *       filters={<FilterChips options={flags} selected={filter.flags} onChange={setFlags} />}
 *       onClearFilters={filter.flags.size > 0 ? clear : undefined}
 *     />
 */
export function ListToolbar(props: ListToolbarProps) {
  const { search, filters, onClearFilters, actions, testId } = props;
  const t = useText();
  const isOnPhone = useFormFactor() === 'phone';
  return (
    <div className={styles.frame} data-testid={testId}>
      <div className={styles.toolbar}>
        <div className={styles.line}>
          {search && <div className={styles.search}>{search}</div>}
          {(filters || onClearFilters) && (
            // biome-ignore lint/a11y: the chips in it take the presses
            <div className={styles.filters} onClick={followChip} data-testid="tvx-list-toolbar.filters">
              {filters}
              {onClearFilters && (
                <span className={styles.clear}>
                  <IntentButton
                    label={t(clearFilters)}
                    icon={mdiFilterOffOutline}
                    variant="transparent"
                    size="m"
                    iconOnly={isOnPhone}
                    onPress={onClearFilters}
                    testId="tvx-list-toolbar.clear-filters"
                  />
                </span>
              )}
            </div>
          )}
        </div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
    </div>
  );
}

/** A pressed chip moves to the start of the line, so the line scrolls there. */
function followChip({ target, currentTarget: line }: MouseEvent<HTMLElement>): void {
  if ((target as Element).closest('[aria-pressed]')) line.scrollTo({ left: 0, behavior: 'smooth' });
}
