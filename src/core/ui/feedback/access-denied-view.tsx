import { mdiLockOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { StateView } from './state-view.tsx';

const noAccess = text(
  "Vous n'avez pas accès à cette page",
  "You don't have access to this page",
  'ليس لديك صلاحية الوصول إلى هذه الصفحة',
);
const askForAccess = text(
  "Demandez ce droit au responsable de l'atelier.",
  'Ask the shop manager for this permission.',
  'اطلب هذه الصلاحية من مسؤول الورشة.',
);

interface AccessDeniedViewProps {
  title?: string;
  message?: string;
  compact?: boolean;
  testId?: string;
}

/** Shown in place of a page, or a part of one, that the member's role may not see. */
export function AccessDeniedView({ title, message, ...view }: AccessDeniedViewProps) {
  const t = useText();
  return (
    <StateView
      {...view}
      icon={mdiLockOutline}
      title={title ?? t(noAccess)}
      message={message ?? t(askForAccess)}
    />
  );
}
