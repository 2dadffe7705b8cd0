import { ActionButton, type ActionButtonProps } from '#/ui/parts/ActionButton';

interface Props extends Omit<ActionButtonProps, 'tone' | 'outlined' | 'plain' | 'busy' | 'icon'> {
  variant?: 'primary' | 'secondary' | 'ghost';
  loading?: boolean;
}

/** The shared button under the names that the kit has for its forms. */
export const AppButton = ({ variant = 'primary', loading, ...rest }: Props) => (
  <ActionButton
    {...rest}
    busy={loading}
    tone={variant === 'secondary' ? 'neutral' : 'accent'}
    plain={variant === 'ghost'}
  />
);
