/*
 * Shows a card for each report the current permissions allow, or a refusal if there is none. The
 * declarations in `reports` supply title, description and access rule, while the icons are kept
 * here. ReportsScreen filters the ids, and each ReportCard looks up its own report by id and opens
 * its page when pressed.
 */
import {
  mdiAccountWrenchOutline,
  mdiAlertDecagramOutline,
  mdiBackupRestore,
  mdiCashMultiple,
  mdiHandCoinOutline,
  mdiPackageVariantClosed,
  mdiScaleBalance,
  mdiTagOutline,
  mdiTimelineClockOutline,
  mdiTimerSandComplete,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { mayRead } from '../../data/report/report.ts';
import { type ReportId, reportIds, reports } from '../../data/reports.ts';
import * as texts from '../../texts.ts';
import styles from './reports-screen.module.css';

const shopFigures = text(
  "Chiffres de l'atelier, calculés sur cet appareil.",
  'Shop figures, computed on this device.',
  'أرقام الورشة، محسوبة على هذا الجهاز.',
);
const noReport = text(
  "Aucun rapport n'est disponible avec vos permissions.",
  'No report is available with your permissions.',
  'لا يتوفر أي تقرير ضمن صلاحياتك.',
);

/**
 * Typed by ReportId, so a new report does not compile until it has an icon here.
 */
const icons: Record<ReportId, string> = {
  revenue: mdiCashMultiple,
  stock: mdiPackageVariantClosed,
  debts: mdiHandCoinOutline,
  margin: mdiScaleBalance,
  'price-gap': mdiTagOutline,
  technicians: mdiAccountWrenchOutline,
  'refusals-reopens': mdiBackupRestore,
  'status-durations': mdiTimelineClockOutline,
  uncollected: mdiTimerSandComplete,
  'top-problems': mdiAlertDecagramOutline,
};

/** The list of reports that this member may read. */
export function ReportsScreen() {
  const t = useText();
  // Watched rather than read once, so the list follows a change of permissions while the screen is
  // open.
  const permissions = useWatch(currentPermissionsProvider);
  // Filtering keeps the order of reportIds, which therefore decides the order of the cards. This
  // only shortens the list: ReportScreen checks mayRead again for the report it is given.
  const readable = reportIds.filter((id) => mayRead(reports[id], permissions));
  return (
    <Page title={t(texts.reports)} maxWidth={960}>
      {readable.length === 0 ? (
        <AccessDeniedView title={t(noReport)} testId="reports-hub-empty" />
      ) : (
        <Stack>
          <Note size="m">{t(shopFigures)}</Note>
          <div className={styles.reports}>
            {readable.map((id) => (
              <ReportCard key={id} id={id} />
            ))}
          </div>
        </Stack>
      )}
    </Page>
  );
}

/**
 * Gets only the id, as title, description, icon, path and test id all follow from it. For `stock`,
 * the card opens /reports/stock and has the test id report-card-stock.
 */
function ReportCard({ id }: { id: ReportId }) {
  const t = useText();
  const navigator = useNavigator();
  const { title, description } = reports[id];
  return (
    <Section>
      <SectionRow
        start={<Icon path={icons[id]} />}
        label={t(title)}
        detail={t(description)}
        onPress={() => navigator.push(`/reports/${id}`)}
        testId={`report-card-${id}`}
      />
    </Section>
  );
}
