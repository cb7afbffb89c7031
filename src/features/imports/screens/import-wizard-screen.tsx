/*
 * Runs the import page: it checks the permission, looks for imports that already exist, and shows
 * the content and buttons of the current step. The wizard object from useImport is the shared
 * state; each step reads the job and choices from it and calls its actions. The step itself is not
 * stored here but derived from the wizard on each render, so a change in the job moves the page
 * along.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { connectionRequired, retry } from '#core/l10n/messages.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StepBar } from '#core/ui/form/step-bar.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { foundImportsProvider } from '../data/found-imports.ts';
import { type ImportStep, importSteps, stepOf } from '../data/import-work.ts';
import * as texts from '../texts.ts';
import { ColumnsButtons } from './columns/columns-buttons.tsx';
import { ColumnsStep } from './columns/columns-step.tsx';
import { FileStep } from './file/file-step.tsx';
import styles from './import-wizard-screen.module.css';
import { PreviewButtons } from './preview/preview-buttons.tsx';
import { PreviewStep } from './preview/preview-step.tsx';
import { ResultStep } from './result/result-step.tsx';
import { TypeStep } from './type/type-step.tsx';
import { type ImportInUse, useImport } from './use-import.ts';

/**
 * Each step gets the same wizard object and nothing else, which is what lets the table below treat
 * them alike.
 */
type Part = (props: { wizard: ImportInUse }) => ReactNode;

/** The buttons of long steps are at the bottom of the page, where they stay visible. */
const steps: Readonly<Record<ImportStep, { Content: Part; Buttons?: Part }>> = {
  type: { Content: TypeStep },
  upload: { Content: FileStep },
  mapping: { Content: ColumnsStep, Buttons: ColumnsButtons },
  preview: { Content: PreviewStep, Buttons: PreviewButtons },
  summary: { Content: ResultStep },
};

/** Imports data from a spreadsheet, step by step. */
export function ImportWizardScreen() {
  const t = useText();
  // The permission is tested before ImportWizard is mounted, so without it the hooks that look for
  // imports and drive the wizard do not run at all.
  if (useWatch(currentPermissionsProvider).has('data.import')) return <ImportWizard />;
  return (
    <ImportPage>
      <AccessDeniedView message={t(texts.notAllowed)} testId="import-forbidden" />
    </ImportPage>
  );
}

/**
 * Gives each state of the page the same title and width, so that only the content and the footer
 * differ between them.
 */
function ImportPage({ footer, children }: { footer?: ReactNode; children: ReactNode }) {
  return (
    <Page title={useText()(texts.importData)} maxWidth={960} footer={footer}>
      {children}
    </Page>
  );
}

function ImportWizard() {
  const t = useText();
  const container = useContainer();
  const found = useWatch(foundImportsProvider);
  // On the first render the data may still be undefined, because the hook has to run before the
  // early returns below.
  const wizard = useImport(found.data);
  // Two steps in a fixed order: first the connection is tried again, then the search for imports
  // is repeated. A failure of the first is swallowed, so that the second takes place in any case
  // and brings its own error to the screen.
  async function lookAgain(): Promise<void> {
    // The device could otherwise take minutes to notice that the server can be reached again.
    await container
      .read(serverActionProvider)
      .catchUp()
      .catch(() => {});
    container.refresh(foundImportsProvider);
  }
  // The full error view appears only while there is no job. With a job in hand the wizard stays on
  // screen even if the search fails, and errors other than ServerNeeded do not stop the page here.
  if (!wizard.job && found.status === 'error' && found.error instanceof ServerNeeded) {
    return (
      <ImportPage>
        <OnlineErrorView
          error={found.error}
          title={t(connectionRequired)}
          offline={t(texts.importsNeedServer)}
          onRetry={lookAgain}
          name="import"
        />
      </ImportPage>
    );
  }
  // Once there is data, a repeated search keeps the wizard on screen. Swapping it for the skeleton
  // would unmount the step and lose its local state.
  if (found.status === 'loading' && !found.data) {
    return (
      <ImportPage>
        <Skeleton variant="detail" count={3} padding={0} testId="import-loading" />
      </ImportPage>
    );
  }
  // The record has an entry for each ImportStep, so this lookup cannot miss. Steps without Buttons
  // leave the footer undefined.
  const step = stepOf(wizard);
  const { Content, Buttons } = steps[step];
  return (
    <ImportPage footer={Buttons && <Buttons wizard={wizard} />}>
      <Top step={step} />
      {wizard.problem && <Problem error={wizard.problem.error} onRetry={wizard.sendAgain} />}
      <Content wizard={wizard} />
    </ImportPage>
  );
}

/** The introduction and the progress. */
function Top({ step }: { step: ImportStep }) {
  const t = useText();
  const top = useRef<HTMLDivElement>(null);
  // Holds the step that was last on screen. It starts as the current one, so the effect does not
  // scroll when the page opens: opening at mapping leaves the position alone, and going on to
  // preview scrolls.
  const shown = useRef(step);
  useEffect(() => {
    // A new step is shown from its top. Somebody who returns to the page finds it as it was.
    if (shown.current !== step) top.current?.scrollIntoView();
    // Must come after the comparison; set before it, the two would be equal each time and the page
    // would not scroll.
    shown.current = step;
  }, [step]);
  return (
    <div ref={top} className={styles.top}>
      <Note size="m">{t(texts.aboutImports)}</Note>
      <StepBar
        steps={importSteps.map((one) => ({ label: t(texts.stepNames[one]), testId: `import-step-${one}` }))}
        current={importSteps.indexOf(step)}
        testId="import-steps"
      />
    </div>
  );
}

/**
 * A server that cannot be reached is a warning, and other errors are shown as a danger. The retry
 * button depends on the wizard offering a way to send again.
 */
function Problem({ error, onRetry }: { error: unknown; onRetry: (() => unknown) | undefined }) {
  const t = useText();
  const errorText = useErrorText();
  // Points at the wrapper, since that is the element to scroll. The effect runs when the banner is
  // mounted, so later renders with the banner still there leave the position alone.
  const banner = useRef<HTMLDivElement>(null);
  // Scrolls the message into view, because the pressed button may be far below it.
  useEffect(() => void banner.current?.scrollIntoView({ block: 'nearest' }), []);
  return (
    <div ref={banner} className={styles.problem}>
      <Banner
        tone={error instanceof ServerNeeded ? 'warning' : 'danger'}
        message={errorText(error)}
        action={onRetry && { label: t(retry), onPress: onRetry }}
        testId="import-error"
      />
    </div>
  );
}
