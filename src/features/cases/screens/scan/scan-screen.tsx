/*
 * Looks up what was scanned or typed and opens the matching page. Text from the camera, the search
 * field or the page's own props goes through the same lookup. A recognised code leads to a repair,
 * a paying customer, a sale, a quote or a used device, tried in that order, while plain text is
 * put into the search field and listed by SearchResults. Closed repairs first ask what to do. What
 * the member may not open is treated as not found.
 */
import { mdiQrcodeScan } from '@mdi/js';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isClosedStatus } from '#core/codes/cases.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { scan as scanLabel, scannerReady } from '#core/l10n/messages.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useSearchShortcut } from '#core/navigation/shortcuts.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { findByNumber } from '#core/shop/find-by-number.ts';
import { type Viewer, viewerProvider } from '#core/shop/viewer.ts';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { dataArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { searchOrScan } from '#core/ui/fields/search-or-scan.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { Page } from '#core/ui/page/page.tsx';
import { cameraScanEnabledProvider } from '#core/ui/scan/camera-scan-enabled.ts';
import { InlineScanner } from '#core/ui/scan/inline-scanner.tsx';
import { customerPath } from '#features/customers/index.ts';
import { quotePath } from '#features/quotes/index.ts';
import { salePath } from '#features/sales/index.ts';
import { findDeviceByCode } from '#features/used-devices/data/index.ts';
import { usedDevicePath } from '#features/used-devices/index.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { findCaseByCode } from '../../data/lookup/find-cases.ts';
import { findPayer } from '../../data/lookup/find-payer.ts';
import { readScannedCode } from '../../data/lookup/scanned-code.ts';
import { casePath } from '../../paths.ts';
import { openReopen } from '../moves/reopen/reopen-dialog.tsx';
import { ClosedCaseNotice } from './closed-case-notice.tsx';
import styles from './scan-screen.module.css';
import { SearchResults } from './search-results.tsx';
import { hint, nothingFound } from './texts.ts';

interface ScanScreenProps {
  /** A text to look up when the page opens: a scanned code, or what was typed in the search above the page. */
  text?: string | undefined;
  /** Whether the cursor starts in the search field. */
  focus?: boolean;
  /** Differs for each scan or shortcut, so that the page reacts even if it is already open. */
  scan?: string | undefined;
}

/** Finds a repair by its label, its receipt, or any text that belongs to it. */
export function ScanScreen({ text = '', focus = false, scan }: ScanScreenProps) {
  const t = useText();
  const [search, setSearch] = useState('');
  // The lookup gets setSearch so that text which is not a code ends up in the field and in the
  // results below it.
  const lookUp = useLookUp(setSearch);
  const hasCamera = useWatch(cameraScanEnabledProvider);
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  // Selecting the old text lets the next scan or keystroke replace it instead of adding to it.
  const beginTyping = () => {
    field.current?.focus();
    field.current?.select();
  };
  useSearchShortcut(beginTyping);

  // Joins both props so that the same text with a new scan value counts as a new request: “1 ben”
  // and “2 ben” differ. The space also keeps it from ever equalling the empty start value of
  // answered, so the first request is not skipped.
  const asked = `${scan} ${text}`;
  const answered = useRef('');
  // An effect event sees the latest text, focus and lookUp without making them dependencies, so
  // the effect below runs again only when asked changes.
  const answer = useEffectEvent(() => {
    if (focus) beginTyping();
    if (text.trim()) lookUp(text);
  });
  useEffect(() => {
    // Each scan is answered once. Going back from the repair must not open it again.
    if (answered.current === asked) return;
    // Noted before answering, so that a repeated run of the effect, as in React's strict mode
    // during development, stops at the check above.
    answered.current = asked;
    answer();
  }, [asked]);

  return (
    <Page title={t(scanLabel)}>
      {hasCamera ? (
        <div className={styles.camera}>
          <InlineScanner onScan={lookUp} />
        </div>
      ) : (
        <Row>
          <Icon path={mdiQrcodeScan} />
          {t(scannerReady)}
        </Row>
      )}
      <Note size="m">{t(hint)}</Note>
      <SearchField
        label={t(searchOrScan())}
        value={search}
        onSearch={setSearch}
        onSubmit={lookUp}
        showScannerReady={false}
        ref={field}
        testId="scan-search"
      />
      <SearchResults search={search.trim()} />
    </Page>
  );
}

/** Opens what the paper with a scanned code is about, or the customer whose payment it is. Any other text is searched for. */
function useLookUp(searchFor: (text: string) => void): (scanned: string) => void {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const isArriving = useWatch(isArrivingProvider);

  async function find(scanned: string) {
    const code = readScannedCode(scanned);
    const viewer = container.read(viewerProvider);
    // Plain text is handled first because it needs neither a viewer nor the database.
    if (code.kind === 'text') return searchFor(code.text);
    if (!viewer) return;
    const database = container.read(appDatabaseProvider);
    const mayOpen = container.read(mayOpenProvider);
    // A repair is tried before anything else. If one is found but may not be opened, the search
    // goes on with the payer and the other pages.
    const repair = await findCaseByCode(database, viewer, code);
    if (repair && mayOpen(casePath(repair.id))) return open(repair);
    const payer = await findPayer(database, viewer, code);
    // findPage gets the text as scanned, not the parsed code, because it looks for numbers of
    // other papers.
    const path = payer ? customerPath(payer) : await findPage(database, viewer, scanned);
    // A path that is found but not allowed gives the same message as no path, so it does not
    // reveal that the page exists. While data is still arriving, the message says so instead of
    // claiming that nothing was found.
    if (path && mayOpen(path)) void navigator.push(path);
    else showSnack(container, isArriving ? t(dataArriving) : t(nothingFound, { code: scanned.trim() }));
  }

  async function open(repair: CaseSummary) {
    const notice = <ClosedCaseNotice repair={repair} />;
    // Only a closed repair asks first; any other counts as answered with 'open'. If the notice
    // gives no answer, neither line below applies and the member stays on the scan page.
    const answer = isClosedStatus(repair.status)
      ? await showModal<'open' | 'reopen'>(container, notice, { size: 's' })
      : 'open';
    if (answer === 'open') void navigator.push(casePath(repair.id));
    if (answer === 'reopen') await openReopen(container, repair);
  }

  return useAction(find).run;
}

/** The page of the sale, quote or used device whose receipt, offer or purchase slip says this. */
async function findPage(read: Reader, viewer: Viewer, code: string): Promise<string | undefined> {
  // The lookups run one after another and the first match wins, so a number that fits both a sale
  // and a quote opens the sale. Undefined means that none of the three matched.
  const sale = await findByNumber(read, sales, viewer, code);
  if (sale) return salePath(sale);
  const quote = await findByNumber(read, quotes, viewer, code);
  if (quote) return quotePath(quote);
  const device = await findDeviceByCode(read, viewer, code);
  return device && usedDevicePath(device.id);
}
