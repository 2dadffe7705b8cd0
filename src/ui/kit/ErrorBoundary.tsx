import { Component, type ErrorInfo, type ReactNode } from 'react';
import { errorReporting } from '#/platform/errorReporting';
import { hideSplash } from '#/platform/splash';
import { AppFailedScreen } from './AppFailedScreen';

interface Props {
  children: ReactNode;
  /** Leads away from what has failed again after it was drawn anew. Without it, that is drawn anew each time. */
  onFailedAgain?: () => void;
  /** For whoever shows the failure in another way. */
  onFailure?: () => void;
}

/**
 * Shows a page of its own in place of its children when drawing them has failed. One stands around the whole app. Others
 * stand around each page and the messenger, so that the rest goes on: alarms are heard, shown and raised.
 */
export class ErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };
  private hasRetried = false;

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    // After a failure at the very start the platform's own splash would stay up for ever.
    hideSplash();
    // biome-ignore lint/suspicious/noConsole: the stack of components is what leads to the fault.
    console.error('Uncaught error in app tree:', error, componentStack);
    errorReporting.exception(error, { contexts: { react: { componentStack } } });
    this.props.onFailure?.();
  }

  private readonly retry = () => {
    if (this.hasRetried) this.props.onFailedAgain?.();
    this.hasRetried = true;
    this.setState({ hasFailed: false });
  };

  override render() {
    return this.state.hasFailed ? <AppFailedScreen onRetry={this.retry} /> : this.props.children;
  }
}
