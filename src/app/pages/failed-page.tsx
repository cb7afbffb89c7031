import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { reloadPage } from '../start/reload-page.ts';
import { hostGone } from '../start/start-problem.ts';
import { useDropFailedForms } from '../use-drop-failed-forms.ts';

const pageFailed = text(
  "Cette page n'a pas pu s'afficher",
  'This page could not be shown',
  'تعذّر عرض هذه الصفحة',
);

/** Shown instead of a page that failed. It can be left, or loaded again. */
export function FailedPage({ error }: { error: unknown }) {
  const t = useText();
  useDropFailedForms();
  // Browsers remember a module that failed to load, so the whole app is reloaded. It opens on this page again.
  const reload = useAction(reloadPage, undefined, { failed: hostGone.title });
  return (
    <Page title="Tolvanix">
      <LoadErrorView title={t(pageFailed)} detail={String(error)} onRetry={reload.run} />
    </Page>
  );
}
