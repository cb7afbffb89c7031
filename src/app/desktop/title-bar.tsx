/*
 * Draws the app's own title bar from what the desktop window offers: drag areas, a search field
 * and the window buttons. The window's methods come from a provider, and one that is undefined
 * makes its button disappear. Whether the window is maximised is read from the window itself, so
 * the middle button also follows changes made outside this bar.
 */
import { mdiClose, mdiMinus, mdiWindowMaximize, mdiWindowRestore } from '@mdi/js';
import { useRef, useSyncExternalStore } from 'react';
import { desktopWindowProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { close } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useSearchShortcut } from '#core/navigation/shortcuts.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Tooltip } from '#core/ui/feedback/tooltip.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { searchOrScan } from '#core/ui/fields/search-or-scan.ts';
import { Icon } from '#core/ui/icon.tsx';
import { tourTarget } from '#core/ui/tour-target.ts';
import styles from './title-bar.module.css';

const minimize = text('Réduire', 'Minimise', 'تصغير');
const maximize = text('Agrandir', 'Maximise', 'تكبير');
const restore = text('Restaurer', 'Restore', 'استعادة الحجم');

interface TitleBarProps {
  /** Searches for a text or scanned code. Undefined if nobody may search now. */
  onSearch: ((words: string) => void) | undefined;
}

/** The title bar of a window without a system frame. It only has buttons that work on this device. */
export function TitleBar({ onSearch }: TitleBarProps) {
  const t = useText();
  const window = useContainer().read(desktopWindowProvider);
  // The window's methods are handed over detached here and below, so an implementation must not
  // rely on this.
  const isMaximized = useSyncExternalStore(window.watch, window.isMaximized);
  // Spread over the name and the empty rest only. On the whole header, selecting text in the
  // search field would move the window.
  const drag = {
    // buttons is 1 only while the primary button alone is held, so mere hovering or a right-button
    // drag does nothing.
    onPointerMove: (event: React.PointerEvent) => event.buttons === 1 && window.startDrag?.(),
    onDoubleClick: window.toggleMaximized,
  };
  return (
    <header className={styles.bar} data-testid="windows.title_bar">
      <div className={styles.name} {...drag}>
        Tolvanix
      </div>
      {onSearch && <Search onSubmit={onSearch} />}
      <div className={styles.rest} {...drag} />
      <WindowButton label={t(minimize)} icon={mdiMinus} onPress={window.minimize} />
      <WindowButton
        label={t(isMaximized ? restore : maximize)}
        icon={isMaximized ? mdiWindowRestore : mdiWindowMaximize}
        onPress={window.toggleMaximized}
      />
      <WindowButton label={t(close)} icon={mdiClose} onPress={window.close} closes />
    </header>
  );
}

/** Gets the focus by the search shortcut, unless the page has its own search. */
function Search({ onSubmit }: { onSubmit: (words: string) => void }) {
  const t = useText();
  // The intersection lets one ref fit a field that may render either an input or a textarea.
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  useSearchShortcut(() => field.current?.focus());
  return (
    <div className={styles.search} {...tourTarget('scan')}>
      <SearchField
        ref={field}
        label={t(searchOrScan())}
        onSubmit={onSubmit}
        showScannerReady={false}
        testId="windows.title_bar.search"
      />
    </div>
  );
}

interface WindowButtonProps {
  label: string;
  icon: string;
  /**
   * Undefined where the device can't do this. It isn't optional, so a caller can't leave it out by
   * mistake.
   */
  onPress: (() => void) | undefined;
  closes?: boolean;
}

function WindowButton({ label, icon, onPress, closes = false }: WindowButtonProps) {
  // Hides the button instead of disabling it, so callers can pass a missing method straight on.
  if (!onPress) return null;
  return (
    <Tooltip text={label}>
      <button
        type="button"
        className={closes ? `${styles.button} ${styles.closes}` : styles.button}
        aria-label={label}
        onClick={() => onPress()}
      >
        <Icon path={icon} size={16} />
      </button>
    </Tooltip>
  );
}
