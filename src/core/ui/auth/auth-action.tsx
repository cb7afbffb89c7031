import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';

export const AuthActionContext = createContext<((action: ReactNode) => void) | undefined>(undefined);

/**
 * Hands a form's main button to the page around it, where it stays in sight, in place of the page's own. The last one
 * on screen counts.
 */
export function AuthAction({ children }: { children: ReactNode }) {
  const handOver = useContext(AuthActionContext);
  useLayoutEffect(() => {
    handOver?.(children);
    return () => handOver?.(undefined);
  }, [handOver, children]);
  return handOver ? null : children;
}
