import { Component, type ErrorInfo, type ReactNode } from 'react';
import { errorReporting } from '#/platform/errorReporting';
import { hideSplash } from '#/platform/splash';
import { AppFailedScreen } from './AppFailedScreen';

/** Shows a page of its own in place of the whole app when rendering that has failed. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    // After a failure at the very start the platform's own splash would stay up for ever.
    hideSplash();
    // biome-ignore lint/suspicious/noConsole: the stack of components is what leads to the fault.
    console.error('Uncaught error in app tree:', error, componentStack);
    errorReporting.exception(error, { contexts: { react: { componentStack } } });
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return <AppFailedScreen onRetry={() => this.setState({ hasFailed: false })} />;
  }
}
