import { type Intent, IntentButton } from '../actions/intent-button.tsx';
import type { PageAction } from './page-action.ts';

interface ActionButtonProps {
  action: PageAction;
  variant?: 'filled' | 'outline' | 'transparent';
  size?: 'm' | 'l';
  iconOnly?: boolean;
  /** What the button is known by when the action does not say. */
  testId?: string;
}

/** A page's action as a button of its header or bar. */
export function ActionButton({ action, variant = 'outline', size, iconOnly, testId }: ActionButtonProps) {
  const intent: Intent = variant === 'filled' ? 'primary' : 'neutral';
  return (
    <IntentButton
      intent={intent}
      testId={testId}
      {...action}
      variant={variant}
      size={size}
      iconOnly={iconOnly}
      leadsOn
    />
  );
}
