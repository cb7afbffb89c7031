import { mdiFilterOffOutline } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { clearFilters } from '#core/l10n/messages.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import styles from './list-toolbar.module.css';

interface ListToolbarProps {
  search?: ReactNode;
  /** Chips, a period, select fields. On a phone they stand in one line that scrolls sideways. */
  filters?: ReactNode;
  /** How many filters are on: from one, there is a button that clears them. */
  activeFilters?: number;
  onClearFilters?: () => void;
  actions?: ReactNode;
  testId?: string;
}

/**
 * What stands above a list: its search, its filters and its actions.
 *
 *     <ListToolbar
 *       search={<SearchField label={t(texts.search)} value={filter.search} onSearch={search} canScan />}
 *       filters={<FilterChips options={flags} selected={filter.flags} onChange={setFlags} />}
 *       activeFilters={filter.flags.size}
 *       onClearFilters={clear}
 *     />
 */
export function ListToolbar(props: ListToolbarProps) {
  const { search, filters, activeFilters = 0, onClearFilters, actions, testId } = props;
  const t = useText();
  const canClear = activeFilters > 0 && onClearFilters !== undefined;
  return (
    <div className={styles.frame} data-testid={testId}>
      <div className={styles.toolbar}>
        {search && <div className={styles.search}>{search}</div>}
        {(filters || canClear) && (
          <div className={styles.filters} data-testid="tvx-list-toolbar.filters">
            {filters}
            {canClear && (
              <IntentButton
                label={t(clearFilters)}
                icon={mdiFilterOffOutline}
                variant="transparent"
                size="m"
                onPress={onClearFilters}
                testId="tvx-list-toolbar.clear-filters"
              />
            )}
          </div>
        )}
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
    </div>
  );
}
