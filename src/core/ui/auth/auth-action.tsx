import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';

export const AuthActionContext = createContext<((action: ReactNode) => void) | undefined>(undefined);

/**
 * Puts a form's main button into the surrounding page, where it always stays visible, in place of the page's own. The last one
 * on the screen is used.
 */
export function AuthAction({ children }: { children: ReactNode }) {
  const handOver = useContext(AuthActionContext);
  useLayoutEffect(() => {
    handOver?.(children);
    return () => handOver?.(undefined);
  }, [handOver, children]);
  return handOver ? null : children;
}
