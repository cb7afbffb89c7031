import { Component, type ReactNode } from 'react';

interface Props {
  children: ReactNode;
  /** What stands in the place of children that failed, until `retry` draws them again. */
  instead: (error: unknown, retry: () => void) => ReactNode;
}

interface State {
  failure?: { readonly error: unknown } | undefined;
}

/** What fails while it is drawn takes nothing down that stands outside of this. */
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
