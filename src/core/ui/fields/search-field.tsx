import { mdiClose, mdiMagnify, mdiQrcodeScan } from '@mdi/js';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { clearField, scan, scannerReady } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '../actions/icon-button.tsx';
import { Icon } from '../icon.tsx';
import { useScanner } from '../scan/use-scanner.ts';
import { useDelay } from '../timers/use-delay.ts';
import styles from './search-field.module.css';
import { TextField, type TextFieldProps } from './text-field.tsx';
import { isTouchDevice } from './touch-device.ts';

interface SearchFieldProps {
  /** Says what can be searched for. */
  label: string;
  /** The present search text. The field changes with it, for instance when a button clears the filters. */
  value?: string;
  /** Called when typing pauses. */
  onSearch?: (text: string) => void;
  /** Called with a text that was entered or scanned: trimmed, and never empty. Without `onSearch` the field is then cleared. */
  onSubmit?: (text: string) => void;
  /** Offers the camera on touch devices. */
  canScan?: boolean;
  /** On other devices, says that a barcode scanner can be used. The default is true if there is an `onSubmit`. */
  showScannerReady?: boolean;
  autoFocus?: boolean;
  /** Something must be chosen, but was not: the id of the message that says so next to the field. */
  errorId?: string | undefined;
  /**
   * For forms that are filled by scanning: the field has the focus at first, and receives codes that are scanned anywhere in
   * the form.
   */
  fillsForm?: boolean;
  /** Receives codes that are scanned anywhere on the page. Otherwise the app searches for them among the repairs. */
  takesScans?: boolean;
  ref?: TextFieldProps['ref'];
  testId?: string;
}

/**
 * Searches while the user types, and accepts codes from a scanner or the camera.
 *
 *     <SearchField label={t(texts.searchParts)} value={filter.search} onSearch={search} onSubmit={openByCode} canScan />
 */
export function SearchField(props: SearchFieldProps) {
  const { label, value = '', onSearch, onSubmit, canScan = false, fillsForm = false } = props;
  const { showScannerReady = onSubmit !== undefined } = props;
  const t = useText();
  const container = useContainer();
  const box = useRef<HTMLDivElement>(null);
  const [field, setField] = useState({ text: value, value, reported: value });
  if (value !== field.value) {
    // Keeps what was typed since the last search, unless the search was changed from outside.
    const text = value === field.reported ? field.text : value;
    setField({ text, value, reported: value });
  }

  const pause = useDelay(() => report(field.text), 300);

  function report(text: string) {
    pause.cancel();
    setField({ ...field, text, reported: text });
    if (text !== field.reported) onSearch?.(text);
  }

  function submit(text: string) {
    // The search is reported first, so that the screen can clear it when it uses the code.
    if (onSearch) flushSync(() => report(text));
    else setField({ ...field, text: '' });
    if (text.trim()) onSubmit?.(text.trim());
  }

  async function scanCode() {
    const { scanWithCamera } = await import('../scan/scan-with-camera.tsx');
    const code = await scanWithCamera(container);
    if (code) submit(code);
  }

  const focus = () => box.current?.querySelector('input')?.focus({ preventScroll: true });

  function clearText() {
    report('');
    focus();
  }

  const byTouch = isTouchDevice();
  const takeFromForm = (code: string) => {
    // Moves the focus here, which completes what was being typed elsewhere.
    if (!byTouch) focus();
    submit(code);
  };
  useScanner(submit, { within: box });
  useScanner(fillsForm ? takeFromForm : props.takesScans ? submit : undefined);

  return (
    <div ref={box} className={styles.search} data-testid={props.testId}>
      <TextField
        ref={props.ref}
        label={label}
        placeholder={label}
        hideLabel
        icon={mdiMagnify}
        inputMode="search"
        errorId={props.errorId}
        value={field.text}
        onChange={(text) => {
          setField({ ...field, text });
          pause.start();
        }}
        onEnter={() => submit(field.text)}
        autoFocus={props.autoFocus ?? (fillsForm && !byTouch)}
        testId="scan-search.field"
        end={
          <>
            {field.text && (
              <IconButton
                label={t(clearField)}
                icon={mdiClose}
                onPress={clearText}
                testId="scan-search.clear"
              />
            )}
            {!field.text && showScannerReady && !byTouch && (
              <span className={styles.ready} data-testid="scan-search.scanner-ready">
                <Icon path={mdiQrcodeScan} size={16} />
                {t(scannerReady)}
              </span>
            )}
            {canScan && byTouch && (
              <IconButton label={t(scan)} icon={mdiQrcodeScan} onPress={scanCode} testId="scan-search.scan" />
            )}
          </>
        }
      />
    </div>
  );
}
