import { mdiClose, mdiMagnify, mdiQrcodeScan } from '@mdi/js';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useText } from '#core/l10n/language.ts';
import { clear, scan, scannerReady } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '../actions/icon-button.tsx';
import { Icon } from '../icon.tsx';
import { useFieldScanner } from '../scan/use-field-scanner.ts';
import { useFormScanner } from '../scan/use-form-scanner.ts';
import { usePageScanner } from '../scan/use-page-scanner.ts';
import { useDelay } from '../timers/use-delay.ts';
import styles from './search-field.module.css';
import { TextField, type TextFieldProps } from './text-field.tsx';
import { isTouchDevice } from './touch-device.ts';

interface SearchFieldProps {
  /** Says what can be searched for. */
  label: string;
  /** The search in force. The field follows when it is changed from elsewhere, as by a button that clears the filters. */
  value?: string;
  /** Runs when typing pauses. */
  onSearch?: (text: string) => void;
  /** Takes what is entered or scanned, trimmed and never empty. A field without `onSearch` is then emptied. */
  onSubmit?: (text: string) => void;
  /** Offers the camera on devices that are worked with fingers. */
  canScan?: boolean;
  /** Says on the others that a barcode scanner can type into the field: by default when something is done with a code. */
  showScannerReady?: boolean;
  autoFocus?: boolean;
  /** Nothing was chosen where something must be. The words for it stand beside the field. */
  isInvalid?: boolean;
  /** The form around it is filled by scanning: it begins with the focus, and takes codes scanned anywhere in the form. */
  fillsForm?: boolean;
  /** Takes codes scanned anywhere on its page, which the app would look up among the repairs. */
  takesScans?: boolean;
  ref?: TextFieldProps['ref'];
  testId?: string;
}

/**
 * Searches while one types, and takes codes from a scanner or the camera.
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
    // What was typed since the last report stays, unless the search was changed by somebody else.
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
    // The owner hears of the search first, so that it can clear it when it takes the code.
    if (onSearch) flushSync(() => report(text));
    else setField({ ...field, text: '' });
    if (text.trim()) onSubmit?.(text.trim());
  }

  const hearScanner = useFieldScanner(submit);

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
    // What was being typed elsewhere is finished.
    if (!byTouch) focus();
    submit(code);
  };
  useFormScanner(fillsForm ? takeFromForm : undefined);
  usePageScanner(props.takesScans ? submit : undefined);

  return (
    <div ref={box} className={styles.search} onKeyDownCapture={hearScanner} data-testid={props.testId}>
      <TextField
        ref={props.ref}
        label={label}
        placeholder={label}
        hideLabel
        icon={mdiMagnify}
        inputMode="search"
        isInvalid={props.isInvalid}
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
              <IconButton label={t(clear)} icon={mdiClose} onPress={clearText} testId="scan-search.clear" />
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
