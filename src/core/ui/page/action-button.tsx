import { type Intent, IntentButton } from '../actions/intent-button.tsx';
import type { PageAction } from './page-action.ts';

interface ActionButtonProps {
  action: PageAction;
  variant?: 'filled' | 'outline' | 'transparent';
  size?: 'm' | 'l';
  iconOnly?: boolean;
  isGrave?: boolean;
  /** The test id for an action without one. */
  testId?: string;
}

/** An action of the page as a button in its header or bar. */
export function ActionButton({ action, size, iconOnly, isGrave, testId, ...look }: ActionButtonProps) {
  const { isAnswer, ...button } = action;
  const variant = isAnswer ? 'outline' : (look.variant ?? 'outline');
  const intent: Intent = variant === 'filled' ? 'primary' : 'neutral';
  return (
    <IntentButton
      intent={intent}
      testId={testId}
      {...button}
      variant={variant}
      size={size}
      iconOnly={iconOnly}
      isGrave={isGrave}
      leadsOn
    />
  );
}
