import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { useStack } from './useStack';

type Stack = ReturnType<typeof useStack>;

const { Navigator, Screen } = createNativeStackNavigator();

test('a page that is left while another is in front takes none but itself away', () => {
  const pages: Record<string, Stack> = {};
  const page = (name: string) => () => {
    pages[name] = useStack();
    return null;
  };
  const screens = ['Launcher', 'EscortsThread', 'EscortsApplication', 'AlarmTruth'].map((name) => (
    <Screen key={name} name={name} component={page(name)} />
  ));
  render(
    <NavigationContainer>
      <Navigator>{screens}</Navigator>
    </NavigationContainer>,
  );
  const open = () => pages.Launcher?.navigation.getState().routes.map(({ name }) => name);
  const from = (name: string, run: (stack: Stack) => void) => act(() => run(pages[name] as Stack));

  from('Launcher', ({ push }) => push('EscortsApplication'));
  from('EscortsApplication', ({ navigation }) => navigation.navigate('AlarmTruth' as never));
  from('EscortsApplication', ({ replace }) => replace('EscortsThread', {} as never));
  expect(open()).toEqual(['Launcher', 'EscortsThread', 'AlarmTruth']);
  from('EscortsThread', ({ goBack }) => goBack());
  expect(open()).toEqual(['Launcher', 'AlarmTruth']);
  // The button of a page that is on its way out, tapped again. In development the library reports it.
  jest.spyOn(console, 'error').mockImplementationOnce(() => {});
  from('EscortsThread', ({ goBack }) => goBack());
  expect(open()).toEqual(['Launcher', 'AlarmTruth']);
});
