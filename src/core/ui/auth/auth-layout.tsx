import { type ReactNode, useState } from 'react';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useFormFactor } from '../layout/form-factor.ts';
import { BackButton } from '../page/back-button.tsx';
import { useDocumentTitle } from '../page/use-document-title.ts';
import { AuthActionContext } from './auth-action.tsx';
import styles from './auth-layout.module.css';
import { BrandPanel } from './brand-panel.tsx';

interface AuthLayoutProps {
  title: string;
  subtitle?: string;
  children: ReactNode;
  /** The main button. A form inside can replace it with an `AuthAction`. */
  actions?: ReactNode;
  /** Shown under the main button. */
  secondary?: ReactNode;
  /** Shows a back button if there is a page to return to. */
  allowBack?: boolean;
}

/**
 * The page for signing in, signing up and passwords. On a phone the button always stays visible; a tablet shows a card, a
 * desktop a card next to the brand. Enter in a field presses the main button if that is a submit button.
 *
 *     <AuthLayout title={t(signIn)} actions={<IntentButton type="submit" label={t(signIn)} onPress={submit} />}>
 *       <PasswordField … />
 *     </AuthLayout>
 */
export function AuthLayout({ title, subtitle, children, actions, secondary, allowBack }: AuthLayoutProps) {
  useDocumentTitle(title);
  const formFactor = useFormFactor();
  const navigator = useNavigator();
  const [handedOver, setHandedOver] = useState<ReactNode>();
  const phone = formFactor === 'phone';
  return (
    <div className={`${styles.layout} ${styles[formFactor]}`}>
      {formFactor === 'desktop' && <BrandPanel />}
      <main className={styles.page}>
        {allowBack && navigator.canPop && (
          <div className={styles.bar}>
            <BackButton onPress={navigator.back} />
          </div>
        )}
        <form
          className={styles.form}
          noValidate
          onSubmit={(event) => event.preventDefault()}
          data-testid={phone ? undefined : 'auth.card'}
        >
          <div className={styles.content}>
            <h1 className={styles.title}>{title}</h1>
            {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
            <div className={styles.fields}>
              <AuthActionContext value={setHandedOver}>{children}</AuthActionContext>
            </div>
          </div>
          <div className={styles.sticky} data-testid={phone ? 'auth.sticky' : undefined}>
            <div className={styles.actions} data-testid="auth.actions">
              {handedOver ?? actions}
              {secondary && <div className={styles.secondary}>{secondary}</div>}
            </div>
          </div>
        </form>
      </main>
    </div>
  );
}
