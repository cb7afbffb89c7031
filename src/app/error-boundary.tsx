import { Component, type ReactNode } from 'react';

interface Props {
  children: ReactNode;
  /** Shown instead of children that failed. `retry` renders them again. */
  instead: (error: unknown, retry: () => void) => ReactNode;
}

interface State {
  failure?: { readonly error: unknown } | undefined;
}

/** Keeps an error while rendering from affecting anything outside. */
export class ErrorBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  readonly #retry = () => this.setState({ failure: undefined });

  override render() {
    const { failure } = this.state;
    return failure ? this.props.instead(failure.error, this.#retry) : this.props.children;
  }
}
