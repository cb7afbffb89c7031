import { mdiFormatListBulleted, mdiViewGridOutline } from '@mdi/js';
import { type KeyboardEvent, type RefObject, useEffect } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { isTouchDevice } from '#core/ui/fields/touch-device.ts';
import { useShortcuts } from '#core/ui/page/use-shortcuts.ts';
import { hasScannerProvider } from '#core/ui/scan/code-hearers.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import { galleryList } from '../../../data/gallery/gallery.ts';
import { galleryViewProvider, setGalleryView } from '../../../data/gallery/gallery-view.ts';
import styles from './counter-search.module.css';
import { lastAddedProvider } from './sell-part.ts';
import { searchTextProvider, takeCode } from './take-code.ts';
import * as texts from './texts.ts';

interface CounterSearchProps {
  field: RefObject<HTMLInputElement | null>;
  /** Called when the arrow key down leaves the search for its results. */
  onDown: () => void;
}

/** A field for scanning and searching. A scanned code goes into the cart, typed text filters the gallery. */
export function CounterSearch({ field, onDown }: CounterSearchProps) {
  const t = useText();
  const container = useContainer();
  const text = useWatch(searchTextProvider);
  const view = useWatch(galleryViewProvider);
  const clear = () => container.set(searchTextProvider, '');
  useShortcuts({ Escape: text ? clear : undefined });
  const hasScanner = useWatch(hasScannerProvider);
  useEffect(() => {
    if (hasScanner && isTouchDevice() && !isTyping()) field.current?.focus();
  }, [hasScanner, field]);

  // The short delay keeps scanned codes out of the gallery: they disappear from the field before it has passed.
  const follow = useDelay((search: string) => {
    container.set(galleryList.filter, (filter) => ({ ...filter, search }));
  }, 50);
  useEffect(() => follow.start(text), [follow, text]);

  function press(event: KeyboardEvent) {
    if (event.key !== 'ArrowDown') return;
    event.preventDefault();
    onDown();
  }

  return (
    <div className={styles.search}>
      <div className={styles.line}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the field in it has the focus */}
        <div className={styles.field} onKeyDown={press}>
          <SearchField
            ref={(input) => {
              field.current = input;
            }}
            label={t(texts.scanOrSearch)}
            value={text}
            onSearch={(typed) => container.set(searchTextProvider, typed)}
            onSubmit={(code) => takeCode(container, code)}
            canScan
            autoFocus={!isTouchDevice()}
            testId="pos-search"
          />
        </div>
        <IconButton
          label={t(view === 'grid' ? texts.listView : texts.gridView)}
          icon={view === 'grid' ? mdiFormatListBulleted : mdiViewGridOutline}
          onPress={() => setGalleryView(container, view === 'grid' ? 'list' : 'grid')}
          testId="pos-view-toggle"
        />
      </div>
      <LastAdded />
    </div>
  );
}

/** Names the article that was just added. On a phone, the cart is not visible beside the gallery. */
function LastAdded() {
  const t = useText();
  const container = useContainer();
  const added = useWatch(lastAddedProvider);
  const forget = useDelay(() => container.set(lastAddedProvider, undefined), 3000);
  useEffect(() => {
    if (added) forget.start();
  }, [added, forget]);
  return (
    <p role="status" className={styles.added} data-testid="pos-added">
      {/* A new element for each piece, so that screen readers read the same name again. */}
      {added && <span key={added.count}>{t(texts.added, { name: added.name })}</span>}
    </p>
  );
}
